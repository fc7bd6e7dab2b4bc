import { normalizeMarks } from "./marks";
import { TEXT_MARK_TYPES, type TextMark, type TextMarkType } from "./markTypes";
import { clampOffset, type TextRange } from "./text";

/** A non-empty slice of text that looks the same throughout. */
export interface TextRun {
  text: string;
  types: TextMarkType[];
  hidden?: true;
}

/** Answers which ranges cover a position, for positions asked in rising order: one pass over the ranges. */
export function rangesAt<Range extends TextRange>(ranges: readonly Range[]): (position: number) => Range[] {
  const waiting = [...ranges].sort((a, b) => b.start - a.start);
  let open: Range[] = [];
  return (position) => {
    for (let range = waiting.at(-1); range && range.start <= position; range = waiting.at(-1)) {
      open.push(range);
      waiting.pop();
    }
    open = open.filter((range) => range.end > position);
    return open;
  };
}

/** Cuts the text at every bound of a mark or hidden range. The runs join back to the text. */
export function toRuns(
  text: string,
  marks: readonly TextMark[],
  hidden: readonly TextRange[] = [],
): TextRun[] {
  const normalized = normalizeMarks(marks, text);
  const bounds = new Set([text.length]);
  for (const { start, end } of [...normalized, ...hidden]) {
    bounds.add(clampOffset(text, start)).add(clampOffset(text, end));
  }
  const marksAt = rangesAt(normalized);
  const hiddenAt = rangesAt(hidden);
  const runs: TextRun[] = [];
  let start = 0;
  for (const end of [...bounds].filter((bound) => bound > 0).sort((a, b) => a - b)) {
    const covering = marksAt(start);
    const types = TEXT_MARK_TYPES.filter((type) => covering.some((mark) => mark.type === type));
    const run = { text: text.slice(start, end), types };
    runs.push(hiddenAt(start).length > 0 ? { ...run, hidden: true } : run);
    start = end;
  }
  return runs;
}
