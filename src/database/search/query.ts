import { splitGraphemes } from "@/domain";
import { hasWordCharacter, TAG, toSymbolMark, toTagMark } from "./characters";

export interface ParsedSearchQuery {
  /** The query for the full-text table. */
  fts: string | null;
  /** Signs and emoji that a document must carry. */
  marks: string[];
  tags: { mark: string; prefix: boolean }[];
}

const LEADING_TAG = new RegExp(`^${TAG}`, "u");
const SYMBOL_LIKE = /[\p{S}\p{Extended_Pictographic}\p{Regional_Indicator}]|\u20E3/u;

const tokensOf = (query: string) => query.match(/\S+/g) ?? [];

// A NUL would end the query inside its quotes; to the tokenizer it is a separator like the space.
const quote = (token: string) => `"${token.replaceAll('"', '""').replaceAll("\0", " ")}"`;

/** Every word must be there, the last one as a prefix. Nothing that is typed acts as an operator. */
export function toFtsQuery(query: string): string | null {
  const words = tokensOf(query).filter(hasWordCharacter);
  return words.length === 0 ? null : `${words.map(quote).join(" ")}*`;
}

/** Divides what was typed into words, signs and tags; null when there is nothing to look for. */
export function parseSearchQuery(query: string): ParsedSearchQuery | null {
  const tokens = tokensOf(query);
  const texts: string[] = [];
  const marks = new Set<string>();
  const prefixByTag = new Map<string, boolean>();

  for (const [index, token] of tokens.entries()) {
    const tag = LEADING_TAG.exec(token)?.[0];
    if (tag) {
      const mark = toTagMark(tag);
      const stillTyped = index === tokens.length - 1 && tag === token;
      prefixByTag.set(mark, stillTyped && (prefixByTag.get(mark) ?? true));
    }
    const text = tag ? token.slice(1) : token;
    texts.push(text);

    const isWord = hasWordCharacter(text);
    for (const cluster of splitGraphemes(text)) {
      const mark = !isWord || SYMBOL_LIKE.test(cluster) ? toSymbolMark(cluster) : null;
      if (mark !== null) marks.add(mark);
    }
  }

  const fts = toFtsQuery(texts.join(" "));
  if (fts === null && marks.size === 0 && prefixByTag.size === 0) return null;
  return { fts, marks: [...marks], tags: [...prefixByTag].map(([mark, prefix]) => ({ mark, prefix })) };
}
