import { MessageTooLongError } from "./errors";
import { MAX_MESSAGE_LENGTH } from "./limits";
import { withoutTrailing } from "./text";

/** The author of the messages that the built-in guide writes. */
export const GUIDE_AUTHOR_ID = "orvelline-guide";

/** The trimmed text, or null when nothing is left. */
export function normalizeMessageText(text: string): string | null {
  return text.trim() || null;
}

/** Throws `MessageTooLongError` for a normalised text over the limit. */
export function assertMessageLength(text: string): void {
  if (text.length > MAX_MESSAGE_LENGTH) throw new MessageTooLongError(text.length);
}

/** The trimmed title, or null for a blank or missing one. */
export function normalizeConversationTitle(title?: string | null): string | null {
  return title?.trim() || null;
}

/** Cuts a range out and joins the sides by one space, or by one line feed where a line ended at the seam. */
export function textWithoutExcerpt(text: string, start: number, end: number): string {
  const before = withoutTrailing(text.slice(0, start), " \t");
  const after = text.slice(end).replace(/^[ \t]+/, "");
  const head = withoutTrailing(before, "\n");
  const tail = after.replace(/^\n+/, "");
  if (!before) return tail;
  if (!after) return head;
  return head === before && tail === after ? `${before} ${after}` : `${head}\n${tail}`;
}
