import {
  isBlockMarkType,
  isTextMarkType,
  TEXT_MARK_TYPES,
  TEXT_MARKS,
  type TextMark,
  type TextMarkType,
} from "./markTypes";
import { linesOf, snapOffset, type TextRange } from "./text";

const byStartThenRank = (a: TextMark, b: TextMark) =>
  a.start - b.start || TEXT_MARKS[a.type].rank - TEXT_MARKS[b.type].rank;

/** What a text can carry of a mark: nothing, the mark within the text's bounds, or one piece per line. */
function piecesOf(mark: TextMark, text: string): TextMark[] {
  const { type } = mark;
  if (!isTextMarkType(type) || !Number.isFinite(mark.start) || !Number.isFinite(mark.end)) return [];
  const start = snapOffset(text, Math.floor(mark.start), "down");
  const end = snapOffset(text, Math.floor(mark.end), "up");
  if (end <= start) return [];
  if (!isBlockMarkType(type)) return [{ start, end, type }];
  return linesOf(text.slice(start, end))
    .filter((line) => line.text !== "")
    .map((line) => ({ start: start + line.start, end: start + line.end, type }));
}

/** The canonical list: valid marks only, those of one type joined where they meet, ordered by start. */
export function normalizeMarks(marks: readonly TextMark[], text: string): TextMark[] {
  const kept: TextMark[] = [];
  const lastOfType = new Map<TextMarkType, TextMark>();
  for (const piece of marks.flatMap((mark) => piecesOf(mark, text)).sort(byStartThenRank)) {
    const last = lastOfType.get(piece.type);
    if (last && piece.start <= last.end) {
      last.end = Math.max(last.end, piece.end);
    } else {
      kept.push(piece);
      lastOfType.set(piece.type, piece);
    }
  }
  return kept;
}

/** Adds the type over the range. */
export function applyMark(
  marks: readonly TextMark[],
  range: TextRange,
  type: TextMarkType,
  text: string,
): TextMark[] {
  return normalizeMarks([...marks, { start: range.start, end: range.end, type }], text);
}

/** What is left of a mark on either side of a range. */
export function partsOutside(mark: TextMark, range: TextRange): TextMark[] {
  if (mark.end <= range.start || mark.start >= range.end) return [mark];
  const parts = [
    { ...mark, end: range.start },
    { ...mark, start: range.end },
  ];
  return parts.filter((part) => part.start < part.end);
}

/** Takes the type off the range. */
export function removeMark(
  marks: readonly TextMark[],
  range: TextRange,
  type: TextMarkType,
  text: string,
): TextMark[] {
  return normalizeMarks(
    marks.flatMap((mark) => (mark.type === type ? partsOutside(mark, range) : mark)),
    text,
  );
}

/** Whether the type covers every unit of the range. An empty range is never marked. */
export function isRangeMarked(marks: readonly TextMark[], range: TextRange, type: TextMarkType): boolean {
  if (range.end <= range.start) return false;
  let covered = range.start;
  for (const mark of marks.filter((each) => each.type === type).sort(byStartThenRank)) {
    if (mark.start > covered) break;
    if (mark.end > covered) covered = mark.end;
  }
  return covered >= range.end;
}

/** Removes the type where it covers the whole range, and else applies it. */
export function toggleMark(
  marks: readonly TextMark[],
  range: TextRange,
  type: TextMarkType,
  text: string,
): TextMark[] {
  if (range.end <= range.start) return normalizeMarks(marks, text);
  return (isRangeMarked(marks, range, type) ? removeMark : applyMark)(marks, range, type, text);
}

/** The types that cover a whole range; for a caret, those of the unit before it. */
export function typesAt(marks: readonly TextMark[], range: TextRange): Set<TextMarkType> {
  if (range.end > range.start)
    return new Set(TEXT_MARK_TYPES.filter((type) => isRangeMarked(marks, range, type)));
  const caret = range.start;
  return new Set(marks.filter((mark) => mark.start < caret && caret <= mark.end).map((mark) => mark.type));
}

/** The marks moved by a number of units; not normalised. */
export function shiftMarks(marks: readonly TextMark[], by: number): TextMark[] {
  return marks.map(({ start, end, type }) => ({ start: start + by, end: end + by, type }));
}

/** The marks of a slice of their text: clipped to the range and counted from its start. */
export function sliceMarks<Mark extends TextRange>(marks: readonly Mark[], range: TextRange): Mark[] {
  return marks
    .filter((mark) => mark.end > range.start && mark.start < range.end)
    .map((mark) => ({
      ...mark,
      start: Math.max(mark.start, range.start) - range.start,
      end: Math.min(mark.end, range.end) - range.start,
    }));
}
