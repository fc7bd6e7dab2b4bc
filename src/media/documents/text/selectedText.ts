import type { TextRange } from "@/domain";

export interface RowSelection {
  /** What the browser has selected, which knows only the rows that are drawn. */
  chosen: TextRange;
  /** From the first to the last row that is drawn. */
  drawn: TextRange;
  /** The rows of its two ends. */
  rows: [number, number];
}

const rowOf = (element: HTMLElement) => Number(element.dataset.row);

function unitsBefore(row: Element, node: Node, offset: number): number {
  const before = row.ownerDocument.createRange();
  before.selectNodeContents(row);
  before.setEnd(node, offset);
  return before.toString().length;
}

/** The browser's selection as offsets into the text whose rows, marked by `data-row`, are in the box; null without one. */
export function readSelection(box: Element, blocks: readonly TextRange[]): RowSelection | null {
  const selection = box.ownerDocument.getSelection();
  if (!selection || selection.isCollapsed) return null;
  const range = selection.getRangeAt(0);
  const drawn = [...box.querySelectorAll<HTMLElement>("[data-row]")];
  const touched = drawn.filter((row) => range.intersectsNode(row));
  const block = (row?: HTMLElement) => row && blocks[rowOf(row)];
  const [first, last] = [touched[0], touched.at(-1)];
  const [top, bottom, from, to] = [drawn[0], drawn.at(-1), first, last].map(block);
  if (!first || !last || !top || !bottom || !from || !to) return null;

  let [start, end] = [from.start, to.end];
  const { startContainer, startOffset, endContainer, endOffset } = range;
  if (first.contains(startContainer)) start += unitsBefore(first, startContainer, startOffset);
  if (last.contains(endContainer)) end = to.start + unitsBefore(last, endContainer, endOffset);
  return {
    chosen: { start: Math.min(start, from.end), end: Math.min(end, to.end) },
    drawn: { start: top.start, end: bottom.end },
    rows: [rowOf(first), rowOf(last)],
  };
}

/**
 * What the reader means by a selection. A finger moves one end at a time, and only to where it can be seen. When
 * both come to lie at the edges of what is drawn, "Select all" has put them there, and it means the whole text.
 */
export function meantRange(
  { chosen, drawn }: RowSelection,
  before: TextRange | null,
  length: number,
): TextRange {
  const all: TextRange = { start: 0, end: length };
  const put = (end: keyof TextRange) =>
    chosen[end] === drawn[end] && (chosen[end] !== before?.[end] || chosen[end] === all[end]);
  return put("start") && put("end") ? all : chosen;
}
