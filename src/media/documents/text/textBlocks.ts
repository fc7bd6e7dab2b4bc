import { snapOffset, type TextMark, type TextRange } from "@/domain";

/** Short lines are drawn together until they have this many units, or this many lines. */
const BLOCK_UNITS = 200;
const BLOCK_LINES = 8;
/** A longer line is drawn in pieces: laying it out whole would stall the page. */
const LONGEST_LINE = 4000;

function pieceEnd(text: string, start: number): number {
  const space = text.slice(start, start + LONGEST_LINE).lastIndexOf(" ");
  return space > LONGEST_LINE / 2 ? start + space + 1 : snapOffset(text, start + LONGEST_LINE, "down");
}

/** Cuts a text into the rows of a list, mostly at the ends of lines. The line feed between two is in neither. */
export function textBlocks(text: string): TextRange[] {
  const blocks: TextRange[] = [];
  let start = 0;
  let lines = 0;
  for (let at = 0; at <= text.length; ) {
    const feed = text.indexOf("\n", at);
    const end = feed < 0 ? text.length : feed;
    while (end - start > LONGEST_LINE) {
      const cut = pieceEnd(text, start);
      blocks.push({ start, end: cut });
      start = cut;
    }
    at = end + 1;
    if (feed >= 0 && end - start < BLOCK_UNITS && ++lines < BLOCK_LINES) continue;
    blocks.push({ start, end });
    start = at;
    lines = 0;
  }
  return blocks;
}

/** The marks of each block, counted from its start. Both lists must be in the order of their starts. */
export function marksByBlock(
  blocks: readonly TextRange[],
  marks: readonly TextMark[],
): Map<number, TextMark[]> {
  const byBlock = new Map<number, TextMark[]>();
  let first = 0;
  for (const mark of marks) {
    while ((blocks[first]?.end ?? Infinity) <= mark.start) first += 1;
    for (let index = first; ; index++) {
      const block = blocks[index];
      if (!block || block.start >= mark.end) break;
      const start = Math.max(mark.start, block.start) - block.start;
      const end = Math.min(mark.end, block.end) - block.start;
      const within = byBlock.get(index) ?? [];
      within.push({ start, end, type: mark.type });
      byBlock.set(index, within);
    }
  }
  return byBlock;
}
