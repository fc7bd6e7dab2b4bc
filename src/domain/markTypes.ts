import type { TextRange } from "./text";

export const INLINE_MARK_TYPES = ["bold", "italic", "underline", "strike", "monospace", "highlight"] as const;

/** From the first level to the third. */
export const HEADING_TYPES = ["heading", "heading2", "heading3"] as const;

/** Types that describe a line and never cover a line feed. */
export const BLOCK_MARK_TYPES = [...HEADING_TYPES, "quote", "codeblock"] as const;

export const TEXT_MARK_TYPES = [...INLINE_MARK_TYPES, ...BLOCK_MARK_TYPES] as const;

export type InlineMarkType = (typeof INLINE_MARK_TYPES)[number];
export type BlockMarkType = (typeof BLOCK_MARK_TYPES)[number];
export type TextMarkType = InlineMarkType | BlockMarkType;

interface MarkRules {
  /** Orders marks that start together. Stored lists are compared as text, so a rank never changes. */
  rank: number;
}

interface InlineMarkRules extends MarkRules {
  /** The character on either side of it in typed text. */
  typed?: string;
  /**
   * The sign on either side of it in Markdown. Where there is none, the folder copy writes this HTML element, and
   * an export leaves the mark out.
   */
  markdown: string | { element: string };
  /** The key that toggles it, with Ctrl or Cmd. */
  shortcut?: string;
}

interface BlockMarkRules extends MarkRules {
  /** What begins its line in Markdown. */
  markdown: string;
}

/** All that sets one type of mark apart from another, but for its look. */
export const TEXT_MARKS: Record<InlineMarkType, InlineMarkRules> & Record<BlockMarkType, BlockMarkRules> = {
  bold: { rank: 0, typed: "*", markdown: "**", shortcut: "b" },
  italic: { rank: 1, typed: "_", markdown: "*", shortcut: "i" },
  underline: { rank: 2, markdown: { element: "u" }, shortcut: "u" },
  strike: { rank: 3, typed: "~", markdown: "~~" },
  monospace: { rank: 4, typed: "`", markdown: "`" },
  highlight: { rank: 10, markdown: "==" },
  heading: { rank: 5, markdown: "# " },
  heading2: { rank: 6, markdown: "## " },
  heading3: { rank: 7, markdown: "### " },
  quote: { rank: 8, markdown: "> " },
  codeblock: { rank: 9, markdown: "    " },
};

/** The characters that enclose marks in typed text, as a pattern's character class takes them. */
export const TYPED_MARKERS = INLINE_MARK_TYPES.map((type) => TEXT_MARKS[type].typed ?? "").join("");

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
  return ((HEADING_TYPES as readonly string[]).indexOf(type) + 1) as 0 | 1 | 2 | 3;
}
