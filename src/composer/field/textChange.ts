import {
  adjustMarksForEdit,
  type DividerStyle,
  isBlockMarkType,
  locateEditAtCaret,
  MAX_MESSAGE_LENGTH,
  type MarkedText,
  normalizeMarks,
  snapOffset,
  type TextMarkType,
  type TextRange,
  type TypedReplacement,
  typesAt,
} from "@/domain";
import type { Content } from "@/drafts/content";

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

/**
 * The changed text with its marks carried over. What was put in takes those of the words that it replaces, or
 * else of the letter before it; `chosen` takes the place of the inline ones.
 */
export function applyChange(
  { text: previous, marks }: Content,
  { text, caret }: TypedReplacement,
  chosen: ReadonlySet<TextMarkType> | null,
): MarkedText {
  if (marks.length === 0 && !chosen?.size) return { text, marks: [] };
  const edit = locateEditAtCaret(previous, text, caret);
  const { start, removedEnd, insertedEnd } = edit;
  const replaced = previous.slice(start, removedEnd).trimEnd();
  const types = new Set([
    ...typesAt(marks, { start, end: start + replaced.length }),
    // A mark that covers only the first of them goes on where it stood before them too.
    ...typesAt(marks, { start: start - 1, end: start + 1 }),
  ]);
  const blockTypes = [...types].filter(isBlockMarkType);
  const active = chosen ? new Set([...chosen, ...blockTypes]) : types;
  const carried = adjustMarksForEdit(marks, previous, text, active, edit);
  if (blockTypes.length > 0) return { text, marks: carried };

  // A heading, a quote or code holds for its whole line, so also for what was put before it.
  const lineStart = Math.max(start, text.lastIndexOf("\n", insertedEnd - 1) + 1);
  const whole = carried.map((mark) =>
    isBlockMarkType(mark.type) && mark.start === insertedEnd ? { ...mark, start: lineStart } : mark,
  );
  return { text, marks: normalizeMarks(whole, text) };
}
