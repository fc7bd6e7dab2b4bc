/** A longer text starts folded. */
export const LONG_MESSAGE_CHARS = 2000;
export const COLLAPSED_MESSAGE_LINES = 10;

const CHARS_PER_LINE = 32;
/** Above this estimate a body gets its toggle unmeasured. */
export const SURELY_COLLAPSIBLE_LINES = 14;

/** How many lines the text will roughly take in a bubble; at least 1. */
export function estimatedLineCount(text: string): number {
  return text
    .split("\n")
    .reduce((sum, line) => sum + Math.max(1, Math.ceil(line.length / CHARS_PER_LINE)), 0);
}

/** Whether a body this high overflows its clip by more than half a line, which is worth a toggle. */
export function overflowsClip(height: number, lineHeight: number, fontScale: number): boolean {
  return height > lineHeight * (Math.min(fontScale, 2) * COLLAPSED_MESSAGE_LINES + 0.5);
}
