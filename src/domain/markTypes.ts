import type { TextRange } from "./text";

/** Types that describe a line and never cover a line feed. */
export const BLOCK_MARK_TYPES = ["heading", "heading2", "heading3", "quote", "codeblock"] as const;

export const TEXT_MARK_TYPES = [
  "bold",
  "italic",
  "underline",
  "strike",
  "monospace",
  "highlight",
  ...BLOCK_MARK_TYPES,
] as const;

export type BlockMarkType = (typeof BLOCK_MARK_TYPES)[number];
export type TextMarkType = (typeof TEXT_MARK_TYPES)[number];

/** One kind of formatting over a range of plain text. */
export interface TextMark extends TextRange {
  type: TextMarkType;
}

export interface MarkedText {
  text: string;
  marks: TextMark[];
}

export function isTextMarkType(value: unknown): value is TextMarkType {
  return (TEXT_MARK_TYPES as readonly unknown[]).includes(value);
}

export function isBlockMarkType(value: unknown): value is BlockMarkType {
  return (BLOCK_MARK_TYPES as readonly unknown[]).includes(value);
}

/** 1 to 3 for the heading types, 0 for anything else. */
export function headingLevel(type: string): 0 | 1 | 2 | 3 {
  if (type === "heading") return 1;
  if (type === "heading2") return 2;
  return type === "heading3" ? 3 : 0;
}
