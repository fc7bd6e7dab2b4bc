import { type TextMark, TYPED_MARKERS } from "./markTypes";
import { clampOffset } from "./text";

const SYNTAX = new RegExp(`[#>.•${TYPED_MARKERS}-]`, "g");

export const isFenceLine = (line: string): boolean => line.trim() === "```";

/** The number signs of a heading line, and where its title begins. */
export function readHeadingOpener(line: string): { signs: string; titleStart: number } | null {
  const [opener, signs] = /^(#{1,3}) ?(?=[^#\s])/.exec(line) ?? [];
  return opener && signs ? { signs, titleStart: opener.length } : null;
}

/** The text after the two units that open a quote line, or null for another line. */
export const readQuote = (line: string): string | null => /^>\s(.*)$/.exec(line)?.[1] ?? null;

/**
 * The text with every syntax character inside code replaced by one without meaning; offsets stay. Sent
 * code has lost its fences, so without this an edit would read `#include` as a heading.
 */
export function maskCode(text: string, marks: readonly TextMark[]): string {
  const code = marks.filter(({ type }) => type === "codeblock" || type === "monospace");
  let masked = "";
  for (const mark of code.sort((a, b) => a.start - b.start)) {
    masked += text.slice(masked.length, clampOffset(text, mark.start));
    masked += text.slice(masked.length, clampOffset(text, mark.end)).replace(SYNTAX, "\uFFFC");
  }
  return masked + text.slice(masked.length);
}
