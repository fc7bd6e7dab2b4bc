import type { BlockMarkType, MarkedText } from "@/domain";

/** Adds `prefix` and then the piece with its marks. A block type covers both, unless they are empty. */
export function appendText(into: MarkedText, prefix: string, piece: MarkedText, block?: BlockMarkType): void {
  const start = into.text.length;
  const by = start + prefix.length;
  into.text += prefix + piece.text;
  for (const mark of piece.marks)
    into.marks.push({ start: mark.start + by, end: mark.end + by, type: mark.type });
  if (block && into.text.length > start) into.marks.push({ start, end: into.text.length, type: block });
}
