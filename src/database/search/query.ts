import { splitGraphemes } from "@/domain";
import { asStored, hasWordCharacter, TAG, toNarrow, toSymbolMark, toTagMark, toWide } from "./characters";
import { hasUnspaced, isOpen, separateUnspaced, toUnspacedPhrase } from "./unspaced";

export interface ParsedSearchQuery {
  /** The query for the full-text table. */
  fts: string | null;
  /** The words of which it is made. */
  words: string[];
  /** Signs and emoji that a document must carry. */
  marks: string[];
  tags: { mark: string; prefix: boolean }[];
}

const LEADING_TAG = new RegExp(`^${TAG}`, "u");
/** "@example.com" is the end of an e-mail address, whose text holds no such tag. */
const ADDRESS_END = /^@[\p{L}\p{N}_-]+\.\p{L}/u;
const SYMBOL_LIKE = /[\p{S}\p{Extended_Pictographic}\p{Regional_Indicator}]|\u20E3/u;

const tokensOf = (query: string) => query.match(/\S+/g) ?? [];

// A NUL would end the query inside its quotes; to the tokenizer it is a separator like the space.
const quote = (token: string) => `"${token.replaceAll('"', '""').replaceAll("\0", " ")}"`;

// A repeat finds nothing more, and the engine's work grows with the square of the matches: a pasted note, with
// each "the" matching each "the", would hold up the worker for many seconds.
const withoutRepeats = (words: readonly string[]) => [...new Set(words.slice(0, -1)), ...words.slice(-1)];

/** Every word must be there, narrow or wide: whoever writes one form may look for the other. The last one is a prefix. */
function allOf(words: readonly string[], toPhrase = (word: string) => word): string {
  const distinct = withoutRepeats(words);
  const alternatives = distinct.map((word, index) => {
    const forms = [...new Set([word, toNarrow(word), toWide(word)])].map(toPhrase);
    const prefix = isOpen(forms[0] ?? "", index === distinct.length - 1) ? "*" : "";
    return `(${forms.map((form) => quote(form) + prefix).join(" OR ")})`;
  });
  return alternatives.join(" AND ");
}

/** Nothing that is typed acts as an operator. */
export function toFtsQuery(query: string): string | null {
  const words = tokensOf(query).filter(hasWordCharacter);
  return words.length === 0 ? null : allOf(words);
}

interface UnspacedQuery {
  query: string;
  /** The same words, but none within another one; null where the script tells no difference. */
  atBeginnings: string | null;
  /** No other text can hold the words. */
  required: boolean;
}

/** The same for the table of unspaced texts. */
export function toUnspacedQuery(words: readonly string[]): UnspacedQuery {
  const [query, atBeginnings] = [allOf(words, toUnspacedPhrase), allOf(words, separateUnspaced)];
  return {
    query,
    atBeginnings: atBeginnings === query ? null : atBeginnings,
    required: words.some(hasUnspaced),
  };
}

/** Divides what was typed into words, signs and tags; null when there is nothing to look for. */
export function parseSearchQuery(query: string): ParsedSearchQuery | null {
  const tokens = tokensOf(asStored(query));
  const texts: string[] = [];
  const marks = new Set<string>();
  const prefixByTag = new Map<string, boolean>();

  for (const [index, token] of tokens.entries()) {
    const tag = ADDRESS_END.test(token) ? null : LEADING_TAG.exec(token)?.[0];
    if (tag) {
      const mark = toTagMark(tag);
      const stillTyped = index === tokens.length - 1 && tag === token;
      prefixByTag.set(mark, stillTyped && (prefixByTag.get(mark) ?? true));
    }
    const text = tag ? token.slice(1) : token;
    texts.push(text);

    const isWord = hasWordCharacter(text);
    // Segmenting is slow, and a plain word holds no mark.
    if (isWord && !SYMBOL_LIKE.test(text)) continue;
    for (const cluster of splitGraphemes(text)) {
      const mark = !isWord || SYMBOL_LIKE.test(cluster) ? toSymbolMark(cluster) : null;
      if (mark !== null) marks.add(mark);
    }
  }

  const fts = toFtsQuery(texts.join(" "));
  if (fts === null && marks.size === 0 && prefixByTag.size === 0) return null;
  return {
    fts,
    words: texts.filter(hasWordCharacter),
    marks: [...marks],
    tags: [...prefixByTag].map(([mark, prefix]) => ({ mark, prefix })),
  };
}
