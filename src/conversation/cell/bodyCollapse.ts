/** A longer text starts folded. */
export const LONG_MESSAGE_CHARS = 2000;
export const COLLAPSED_MESSAGE_LINES = 10;

const CHARS_PER_LINE = 32;
/** Above this estimate a body has its toggle until measuring shows that nothing of it is cut. */
export const LIKELY_COLLAPSIBLE_LINES = 14;

/** How many lines the text will roughly take in a bubble; at least 1. */
export function estimatedLineCount(text: string): number {
  return text
    .split("\n")
    .reduce((sum, line) => sum + Math.max(1, Math.ceil(line.length / CHARS_PER_LINE)), 0);
}

/** Where the clip ends in a body that is worth a toggle. */
export type Cut = "between-lines" | "through-line";

/** Null unless enough of a body this high is cut to be worth a toggle: half a line, or a pixel of a likely one. */
export function cutOf(height: number, lineHeight: number, fontScale: number, likely: boolean): Cut | null {
  const clipHeight = lineHeight * Math.min(fontScale, 2) * COLLAPSED_MESSAGE_LINES;
  if (height <= clipHeight + (likely ? 1 : lineHeight / 2)) return null;
  const line = lineHeight * fontScale;
  // Browsers round each line a little, and a heading is at least three pixels higher than one.
  const isWholeLines = (edge: number) => Math.abs(edge - Math.round(edge / line) * line) < 2;
  return isWholeLines(height) && isWholeLines(clipHeight) ? "between-lines" : "through-line";
}
