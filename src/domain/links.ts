import { hasLetterOrNumber, withoutTrailing } from "./text";
import { hostOf } from "./webAddresses";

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
const UNIT = String.raw`[^\s<>"“”。、，！？；：「」『』【】（）${DIRECTION_MARKS}]`;
/** A full-width ")" belongs to an address only with its "(". */
const REST = `(?:${UNIT}|（${UNIT}*）?)`;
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
/** More than any host in use has. Without a bound, a text of mixed scripts would be read to its end at each letter. */
const LABELS = "{1,20}";
const BARE_HOST = String.raw`${HOST_START}(?:${inAnyCase("www")}(?:\.${LABEL})${LABELS}|(?:${LABEL}\.)${LABELS}(?!${NEXT_SENTENCE})(?:${inAnyCase(BARE_DOMAINS)}))(?![\p{L}\p{N}-]|${REST_OF_NAME})`;
const ADDRESS = new RegExp(
  String.raw`${inAnyCase("https")}?://${REST}+|${BARE_HOST}(?::\d{1,5})?(?:[/?#]${REST}*)?`,
  "gu",
);
const SCHEME = /^https?:\/\//i;
const CLOSING_PUNCTUATION = ".,;:!?)]}'’”»،؛؟۔।";

export const withoutWww = (host: string): string => host.replace(/^www\./i, "");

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

/** Each place where the text writes a web address. */
function* placesOf(text: string): Generator<Required<ExtractedLink> & { start: number }> {
  for (const { 0: match, index: start } of text.matchAll(ADDRESS)) {
    const written = addressIn(match);
    const url = SCHEME.test(written) ? written : `https://${written}`;
    const host = withoutWww(hostOf(url) ?? "");
    if (hasLetterOrNumber(host)) yield { url, host, written, start };
  }
}

/** The distinct web addresses of a text, in order of appearance. */
export function extractLinks(text: string | null | undefined): ExtractedLink[] {
  const links = new Map<string, ExtractedLink>();
  for (const { url, host, written } of placesOf(text ?? "")) {
    if (!links.has(url)) links.set(url, url === written ? { url, host } : { url, host, written });
  }
  return [...links.values()];
}

/** For one-line previews: each address becomes the symbol and its host. */
export function maskLinks(text: string | null | undefined, symbol = "🔗"): string {
  const source = text ?? "";
  let masked = "";
  let copied = 0;
  for (const { written, host, start } of placesOf(source)) {
    masked += `${source.slice(copied, start)}${symbol} ${host}`;
    copied = start + written.length;
  }
  return masked + source.slice(copied);
}
