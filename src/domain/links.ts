import { hasLetterOrNumber, withoutTrailing } from "./text";

/** A web address in a text. `written`, or without it `url`, is a substring of that text. */
export interface ExtractedLink {
  url: string;
  /** Lower case, without "www.", user or port. */
  host: string;
  /** Present only when the text named no scheme. */
  written?: string;
}

const BARE_DOMAINS =
  "com|org|net|edu|gov|io|co|me|ai|app|dev|club|xyz|site|online|store|shop|tech|blog|info|biz|page|link|" +
  "live|news|cloud|design|studio|media|art|world|life|pro|tv|fm|gg|ly|so|to|cc|ws|us|uk|ca|au|de|fr|es|" +
  "it|nl|pt|br|ar|cl|mx|jp|cn|in|ru|eu|ch|se|no|dk|fi|ie|pl|nz|za";
/** Unseen, and often copied along with a text in Arabic or Hebrew. */
const DIRECTION_MARKS = String.raw`\u061C\u200E\u200F\u202A-\u202E\u2066-\u2069`;
/** Scripts without spaces go on right after an address, so their punctuation ends it. */
const ADDRESS_UNIT = String.raw`[^\s<>"“”。、，！？；：「」『』【】${DIRECTION_MARKS}]`;
const LABEL = String.raw`[\p{L}\p{N}](?:[\p{L}\p{N}-]{0,61}[\p{L}\p{N}])?`;
/** A new sentence after a forgotten blank, as in "the doctor.So" or "1.To do". Only a path makes that an address. */
const NEXT_SENTENCE = String.raw`\p{Lu}\p{Ll}+(?![\p{L}\p{N}@-]|(?::\d{1,5})?/)`;
/** The rest of an e-mail address's name, as in "jan.de.vries@…". */
const REST_OF_NAME = String.raw`[\p{L}\p{N}.'_+-]{0,64}@`;
/** The expression itself tells small letters from capital ones. */
const inAnyCase = (names: string) =>
  names.replace(/[a-z]/g, (letter) => `[${letter}${letter.toUpperCase()}]`);
/** Hebrew and Arabic write "to" and "in" onto a name, as in "ל-example.com". */
const JOINING = String.raw`[\p{sc=Hebrew}\p{sc=Arabic}\u0640]`;
const HOST_START = String.raw`(?:(?<![\p{L}\p{N}@./:_-])(?!${JOINING}{1,9}-?[A-Za-z])|(?<=${JOINING}-?)(?=[A-Za-z]))`;
const BARE_HOST = String.raw`${HOST_START}(?:${inAnyCase("www")}(?:\.${LABEL})+|(?:${LABEL}\.)+(?!${NEXT_SENTENCE})(?:${inAnyCase(BARE_DOMAINS)}))(?![\p{L}\p{N}-]|${REST_OF_NAME})`;
const ADDRESS = new RegExp(
  String.raw`${inAnyCase("https")}?://${ADDRESS_UNIT}+|${BARE_HOST}(?::\d{1,5})?(?:[/?#]${ADDRESS_UNIT}*)?`,
  "gu",
);
const SCHEME = /^https?:\/\//i;
const CLOSING_PUNCTUATION = ".,;:!?)]}'’”»،؛؟۔।";

export const withoutWww = (host: string): string => host.replace(/^www\./i, "");

/** Null when the address has no host with a letter or number in it. */
function hostOf(address: string): string | null {
  const host = /^(?:[^\s/?#@]*@)?([^\s/?#:@]*)/.exec(address.replace(SCHEME, ""))?.[1] ?? "";
  const name = withoutWww(host.toLowerCase());
  return hasLetterOrNumber(name) ? name : null;
}

/** The match up to a full-width ")" that closes nothing in it. */
function beforeStrayParenthesis(match: string): string {
  let open = 0;
  for (const { 0: sign, index } of match.matchAll(/[（）]/g)) {
    open += sign === "（" ? 1 : -1;
    if (open < 0) return match.slice(0, index);
  }
  return match;
}

/** Leaves the sentence's punctuation out, but keeps each parenthesis that closes one of the address. */
function addressIn(match: string): string {
  const bare = withoutTrailing(match, CLOSING_PUNCTUATION);
  let end = bare.length;
  for (let open = bare.split("(").length - bare.split(")").length; open > 0; open--) {
    // With whatever stands before that parenthesis: the address must stay a substring of the text.
    end = match.indexOf(")", end) + 1 || end;
  }
  return match.slice(0, end);
}

function* addressesIn(text: string): Generator<{ written: string; start: number }> {
  const pattern = new RegExp(ADDRESS);
  for (let found = pattern.exec(text); found; found = pattern.exec(text)) {
    const match = beforeStrayParenthesis(found[0]);
    pattern.lastIndex = found.index + match.length;
    yield { written: addressIn(match), start: found.index };
  }
}

/** The distinct web addresses of a text, in order of appearance. */
export function extractLinks(text: string | null | undefined): ExtractedLink[] {
  const links = new Map<string, ExtractedLink>();
  for (const { written } of addressesIn(text ?? "")) {
    const url = SCHEME.test(written) ? written : `https://${written}`;
    const host = hostOf(url);
    if (host && !links.has(url)) links.set(url, url === written ? { url, host } : { url, host, written });
  }
  return [...links.values()];
}

/** For one-line previews: each address becomes the symbol and its host. */
export function maskLinks(text: string | null | undefined, symbol = "🔗"): string {
  const source = text ?? "";
  let masked = "";
  let copied = 0;
  for (const { written, start } of addressesIn(source)) {
    const host = hostOf(written);
    if (!host) continue;
    masked += `${source.slice(copied, start)}${symbol} ${host}`;
    copied = start + written.length;
  }
  return masked + source.slice(copied);
}
