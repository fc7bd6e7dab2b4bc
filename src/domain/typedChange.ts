import { adjustMarksForEdit, locateEditAtCaret } from "./markEdits";
import { normalizeMarks, typesAt } from "./marks";
import { isBlockMarkType, type MarkedText, type TextMark, type TextMarkType } from "./markTypes";
import type { TypedReplacement } from "./typedEnter";

/**
 * The changed text with its marks carried over. What was put in takes those of the words that it replaces, or
 * else of the letter before it; `chosen` takes the place of the inline ones.
 */
export function applyChange(
  { text: previous, marks }: { text: string; marks: readonly TextMark[] },
  { text, caret }: TypedReplacement,
  chosen: ReadonlySet<TextMarkType> | null = null,
): MarkedText {
  if (marks.length === 0 && !chosen?.size) return { text, marks: [] };
  const edit = locateEditAtCaret(previous, text, caret);
  const { start, removedEnd, insertedEnd } = edit;
  const replaced = previous.slice(start, removedEnd).trimEnd();
  const types = new Set([
    ...typesAt(marks, { start, end: start + replaced.length }),
    // A mark that ends within those words goes on if it began before them.
    ...typesAt(marks, { start: start - 1, end: start + 1 }),
  ]);
  const blockTypes = [...types].filter(isBlockMarkType);
  const active = chosen ? new Set([...chosen, ...blockTypes]) : types;
  const carried = adjustMarksForEdit(marks, previous, text, active, edit);
  const lineStart = Math.max(start, text.lastIndexOf("\n", insertedEnd - 1) + 1);
  if (blockTypes.length > 0 && lineStart === start) return { text, marks: carried };

  // A heading, a quote or code holds for its whole line, so also for what was put before it.
  const whole = carried.map((mark) =>
    isBlockMarkType(mark.type) && mark.start === insertedEnd ? { ...mark, start: lineStart } : mark,
  );
  return { text, marks: normalizeMarks(whole, text) };
}
