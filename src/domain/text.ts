// White space is everywhere what `\s` and `trim` take it to be; offsets count UTF-16 units.

/** A stretch of text from `start` up to, not including, `end`. With equal bounds it is a caret. */
export interface TextRange {
  start: number;
  end: number;
}

export const isWhiteSpace = (unit: string): boolean => /\s/.test(unit);

export const hasLetterOrNumber = (text: string): boolean => /[\p{L}\p{N}]/u.test(text);

export const isLowSurrogateAt = (text: string, offset: number): boolean =>
  (text.charCodeAt(offset) & 0xfc00) === 0xdc00;

const isHighSurrogateAt = (text: string, offset: number) => (text.charCodeAt(offset) & 0xfc00) === 0xd800;

export const clampOffset = (text: string, offset: number): number =>
  Math.min(Math.max(offset, 0), text.length);

/** The nearest offset in the given direction that is inside the text and splits no surrogate pair. */
export function snapOffset(text: string, offset: number, direction: "down" | "up"): number {
  const inside = clampOffset(text, offset);
  if (!isLowSurrogateAt(text, inside) || !isHighSurrogateAt(text, inside - 1)) return inside;
  return direction === "down" ? inside - 1 : inside + 1;
}

/** How many units both texts begin with. */
export function commonPrefixLength(first: string, second: string): number {
  const limit = Math.min(first.length, second.length);
  let length = 0;
  while (length < limit && first.charCodeAt(length) === second.charCodeAt(length)) length += 1;
  return length;
}

/** The text without its closing run of the given units. A pattern ending in `+$` would take quadratic time. */
export function withoutTrailing(text: string, units: string): string {
  let end = text.length;
  while (end > 0 && units.includes(text.charAt(end - 1))) end -= 1;
  return text.slice(0, end);
}

/** The lines of a text with their ranges, which leave the line feeds out. */
export function linesOf(text: string): (TextRange & { text: string })[] {
  let next = 0;
  return text.split("\n").map((line) => {
    const start = next;
    next += line.length + 1;
    return { text: line, start, end: next - 1 };
  });
}
