import type { TextRange } from "@/domain";
import { toNarrow, toTagMark } from "./characters";
import { hasUnspaced, UNSPACED } from "./unspaced";

const TOKEN = new RegExp(String.raw`${UNSPACED}|(?:(?!${UNSPACED})[\p{L}\p{N}\p{Co}]\p{M}*)+`, "gu");

function tokensOf(text: string) {
  return Array.from(text.matchAll(TOKEN), ({ 0: match, 1: unspaced, index }) => ({
    start: index,
    end: index + match.length,
    folded: unspaced ?? toTagMark(toNarrow(match)),
  }));
}

/**
 * Where a query's words stand in a composed (NFC) text, in order and joined where they touch. The table of
 * unspaced texts can't answer that: it keeps no text.
 */
export function findWordMatches(text: string, words: readonly string[]): TextRange[] {
  const tokens = tokensOf(text);
  const found: TextRange[] = [];
  for (const word of new Set(words)) {
    const phrase = tokensOf(word.normalize("NFC"));
    const fitsAt = (first: number) =>
      phrase.every(({ folded, start }, place) => {
        const [before, token] = [tokens[first + place - 1], tokens[first + place]];
        if (!token) return false;
        const isJoined = start === phrase[place - 1]?.end;
        if (
          isJoined &&
          before &&
          before.end < token.start &&
          hasUnspaced(before.folded) &&
          hasUnspaced(folded)
        )
          return false;
        const isPrefix = word === words.at(-1) && place === phrase.length - 1;
        return isPrefix ? token.folded.startsWith(folded) : token.folded === folded;
      });
    for (const [first, { start }] of tokens.entries()) {
      const last = tokens[first + phrase.length - 1];
      if (last && fitsAt(first)) found.push({ start, end: last.end });
    }
  }
  const joined: TextRange[] = [];
  for (const range of found.sort((a, b) => a.start - b.start)) {
    const previous = joined.at(-1);
    if (previous && range.start <= previous.end) previous.end = Math.max(previous.end, range.end);
    else joined.push(range);
  }
  return joined;
}
