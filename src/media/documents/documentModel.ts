import { normalizeMarks, type TextMark } from "@/domain";

export type DocumentKind = "docx" | "markdown" | "text";

/** A larger file isn't read at all. */
export const DOCUMENT_MAX_BYTES = 10 * 1024 * 1024;
/** How much of a document is shown, in UTF-16 units. An export takes all of it. */
export const DOCUMENT_MAX_CHARS = 150_000;

export interface DocumentText {
  /** Its lines end in a single line feed. */
  text: string;
  marks: readonly TextMark[];
  /** The file goes on beyond the text. */
  clipped: boolean;
}

export type DocumentFailure = "too_large" | "malformed" | "unreadable";

export type DocumentReadResult = ({ ok: true } & DocumentText) | { ok: false; reason: DocumentFailure };

/** What every reader ends with: the text cut to the limit, and the marks normalised against what is left. */
export function clipDocument(whole: string, marks: readonly TextMark[], maxChars: number): DocumentText {
  const text = whole.slice(0, maxChars);
  const within = marks.filter((mark) => mark.start < text.length);
  return { text, marks: normalizeMarks(within, text), clipped: whole.length > maxChars };
}
