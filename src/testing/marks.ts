/*
 * Parses a short description into text marks; parts that don't fit the pattern are skipped without
 * an error.
 */
import type { TextMark, TextMarkType } from "@/domain";

/** Marks in short: `marksOf("bold 0-5, italic 3-8")`. */
export function marksOf(description: string): TextMark[] {
  return [...description.matchAll(/(\w+) (\d+)-(\d+)/g)].map(([, type, start, end]) => ({
    start: Number(start),
    end: Number(end),
    type: type as TextMarkType,
  }));
}
