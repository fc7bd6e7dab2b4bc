/*
 * Reduces a text and each query word to the same kind of folded tokens, then slides every word's
 * tokens along the text's and reports where all of them line up. Tokens carry offsets into the
 * unfolded text, so folding may change letters without shifting a reported range.
 */
import type { TextRange } from "@/domain";
import { toNarrow, toTagMark } from "./characters";
import { hasJoiningLetter, hasUnspaced, plainLetters, UNSPACED } from "./unspaced";

const TOKEN = new RegExp(String.raw`${UNSPACED}|(?:(?!${UNSPACED})[\p{L}\p{N}\p{Co}]\p{M}*)+`, "gu");

function tokensOf(text: string) {
  return Array.from(text.matchAll(TOKEN), ({ 0: match, 1: unspaced, index }) => {
    const letters = unspaced ? plainLetters(unspaced) : [toTagMark(toNarrow(match))];
    // All letters of one unspaced match share its start and end, so a hit on a single letter
    // covers the whole match.
    return letters.map((folded) => ({ start: index, end: index + match.length, folded }));
  }).flat();
}

export interface WordMatch extends TextRange {
  word: string;
  /** No Hebrew or Arabic letter stands right before it. */
  begins: boolean;
}

/**
 * Where each of a query's words stands in a composed (NFC) text, in order. The table of unspaced texts can't
 * answer that: it keeps no text.
 */
export function findWordMatches(text: string, words: readonly string[]): WordMatch[] {
  const tokens = tokensOf(text);
  const found: WordMatch[] = [];
  for (const word of new Set(words)) {
    const phrase = tokensOf(word.normalize("NFC"));
    const fitsAt = (first: number) =>
      phrase.every(({ folded, start }, place) => {
        const [before, token] = [tokens[first + place - 1], tokens[first + place]];
        if (!token) return false;
        // Two unspaced tokens that touch in the word must not have a gap between them in the text.
        // Other neighbours may.
        const isJoined = start === phrase[place - 1]?.end;
        if (
          isJoined &&
          before &&
          before.end < token.start &&
          hasUnspaced(before.folded) &&
          hasUnspaced(folded)
        )
          return false;
        // For the words "new" and "yo", "yo" also fits the token "york", but "new" needs an equal
        // token.
        const isPrefix = word === words.at(-1) && place === phrase.length - 1;
        return isPrefix ? token.folded.startsWith(folded) : token.folded === folded;
      });
    for (const [first, { start }] of tokens.entries()) {
      const last = tokens[first + phrase.length - 1];
      if (!last || !fitsAt(first)) continue;
      const before = tokens[first - 1];
      const begins = before?.end !== start || !hasJoiningLetter(before.folded);
      found.push({ word, start, end: last.end, begins });
    }
  }
  return found.sort((a, b) => a.start - b.start);
}
