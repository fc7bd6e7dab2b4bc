import {
  type DividerStyle,
  locateEditAtCaret,
  MAX_MESSAGE_LENGTH,
  snapOffset,
  type TextRange,
  type TypedReplacement,
} from "@/domain";

export const caretAt = (offset: number): TextRange => ({ start: offset, end: offset });

export const isSameRange = (a: TextRange, b: TextRange): boolean => a.start === b.start && a.end === b.end;

export const withLineFeeds = (text: string): string => text.replace(/\r\n?/g, "\n");

/** The text with the range replaced, and the caret after what was put in. */
export function replaceRange(text: string, { start, end }: TextRange, inserted: string): TypedReplacement {
  return { text: text.slice(0, start) + inserted + text.slice(end), caret: start + inserted.length };
}

/** The typed syntax of a divider, on a line of its own after `before`. */
export function dividerText(kind: DividerStyle, before: string): string {
  const lead = before === "" || before.endsWith("\n") ? "" : "\n";
  return `${lead}${kind === "dotted" ? "..." : "__"}\n`;
}

/**
 * What is left of a change that passes the length limit; null when it is kept whole. Only what the change
 * put in is cut, never the text after it, and never through a surrogate pair.
 */
export function cutToLimit(previous: string, { text, caret }: TypedReplacement): TypedReplacement | null {
  const excess = text.length - MAX_MESSAGE_LENGTH;
  if (excess <= 0) return null;
  const { start, insertedEnd } = locateEditAtCaret(previous, text, caret);
  if (insertedEnd === start) return null;
  const keptEnd = Math.max(start, snapOffset(text, insertedEnd - excess, "down"));
  return replaceRange(text, { start: keptEnd, end: insertedEnd }, "");
}
