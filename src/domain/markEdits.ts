import { normalizeMarks, partsOutside, shiftMarks, typesAt } from "./marks";
import { isBlockMarkType, type MarkedText, type TextMark, type TextMarkType } from "./markTypes";
import { commonPrefixLength, isLowSurrogateAt, isWhiteSpace, snapOffset } from "./text";

/** One replacement: `start` to `removedEnd` of the old text became `start` to `insertedEnd` of the new one. */
export interface TextEdit {
  start: number;
  removedEnd: number;
  insertedEnd: number;
}

/** The smallest single replacement between two texts that splits no surrogate pair. */
export function locateEdit(previous: string, next: string): TextEdit {
  const start = snapOffset(previous, commonPrefixLength(previous, next), "down");
  let removedEnd = previous.length;
  let insertedEnd = next.length;
  while (
    Math.min(removedEnd, insertedEnd) > start &&
    previous.charCodeAt(removedEnd - 1) === next.charCodeAt(insertedEnd - 1)
  ) {
    removedEnd -= 1;
    insertedEnd -= 1;
  }
  while (isLowSurrogateAt(previous, removedEnd)) {
    removedEnd += 1;
    insertedEnd += 1;
  }
  return { start, removedEnd, insertedEnd };
}

/**
 * Like `locateEdit`, for a change that left the caret at `caret`. The texts alone don't say which "l" of
 * "hello" was typed or deleted last.
 */
export function locateEditAtCaret(previous: string, next: string, caret: number): TextEdit {
  const grown = next.length - previous.length;
  const start = caret - Math.max(grown, 0);
  const removedEnd = caret - grown;
  const fits =
    start >= 0 &&
    caret <= next.length &&
    previous.slice(0, start) === next.slice(0, start) &&
    previous.slice(removedEnd) === next.slice(caret);
  return fits ? { start, removedEnd, insertedEnd: caret } : locateEdit(previous, next);
}

/** A mark within the removed stretch comes back empty or reversed, which normalising drops. */
export function movedByEdit({ start, end, type }: TextMark, edit: TextEdit): TextMark {
  const shift = edit.insertedEnd - edit.removedEnd;
  const movedStart = start < edit.start ? start : Math.max(start + shift, edit.insertedEnd);
  if (end <= edit.start) return { start: movedStart, end, type };
  return { start: movedStart, end: end >= edit.removedEnd ? end + shift : edit.start, type };
}

/**
 * Carries marks across a change of their text. Inserted text takes exactly the active types, by default
 * those in force before it; a block type reaches only up to the first inserted line feed.
 */
export function adjustMarksForEdit(
  marks: readonly TextMark[],
  previous: string,
  next: string,
  activeTypes?: ReadonlySet<TextMarkType> | null,
  edit: TextEdit = locateEdit(previous, next),
): TextMark[] {
  if (previous === next) return normalizeMarks(marks, next);
  const moved = marks.map((mark) => movedByEdit(mark, edit)).filter((mark) => mark.end > mark.start);
  const { start, insertedEnd: end } = edit;
  if (end === start) return normalizeMarks(moved, next);

  const active = activeTypes ?? typesAt(marks, { start, end: start });
  const lineFeed = next.indexOf("\n", start);
  const blockEnd = lineFeed === -1 ? end : Math.min(lineFeed, end);
  const kept = moved.flatMap((mark) => (active.has(mark.type) ? mark : partsOutside(mark, { start, end })));
  const added = [...active].map((type) => ({ start, end: isBlockMarkType(type) ? blockEnd : end, type }));
  return normalizeMarks([...kept, ...added], next);
}

/** The text without white space at its ends, and the marks of what is left. */
export function trimWithMarks(text: string, marks: readonly TextMark[]): MarkedText {
  const trimmed = text.trim();
  return {
    text: trimmed,
    marks: normalizeMarks(shiftMarks(marks, text.trimStart().length - text.length), trimmed),
  };
}

/** The text on one line, trimmed and with each run of white space made one space, and its marks. */
export function collapseWithMarks(text: string, marks: readonly TextMark[]): MarkedText {
  const places: number[] = [];
  let collapsed = "";
  let spacePending = false;
  for (const unit of text.split("")) {
    if (isWhiteSpace(unit)) {
      places.push(collapsed.length);
      spacePending = collapsed !== "";
    } else {
      collapsed += spacePending ? ` ${unit}` : unit;
      places.push(collapsed.length - 1);
      spacePending = false;
    }
  }
  const placeOf = (offset: number) => places[offset] ?? collapsed.length;
  const moved = marks.map(({ start, end, type }) => ({ start: placeOf(start), end: placeOf(end), type }));
  return { text: collapsed, marks: normalizeMarks(moved, collapsed) };
}
