import { MessageTooLongError } from "./errors";
import { MAX_MESSAGE_LENGTH } from "./limits";
import { movedByEdit, trimWithMarks } from "./markEdits";
import type { TextMark } from "./markTypes";
import { type TextRange, withoutTrailing } from "./text";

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

/** What stays on either side of a range that is cut out, and what joins the two. */
function sidesOfExcerpt(
  text: string,
  start: number,
  end: number,
): [head: string, seam: string, tail: string] {
  const before = withoutTrailing(text.slice(0, start), " \t");
  const after = text.slice(end).replace(/^[ \t]+/, "");
  const head = withoutTrailing(before, "\n");
  const tail = after.replace(/^\n+/, "");
  if (!before) return ["", "", tail];
  if (!after) return [head, "", ""];
  return [head, head === before && tail === after ? " " : "\n", tail];
}

/** Cuts a range out and joins the sides by one space, or by one line feed where a line ended at the seam. */
export function textWithoutExcerpt(text: string, start: number, end: number): string {
  return sidesOfExcerpt(text, start, end).join("");
}

/** The marks of the trimmed `textWithoutExcerpt`, each still on its own words. */
export function marksWithoutExcerpt(text: string, marks: readonly TextMark[], cut: TextRange): TextMark[] {
  const [head, seam, tail] = sidesOfExcerpt(text, cut.start, cut.end);
  const edit = {
    start: head.length,
    removedEnd: text.length - tail.length,
    insertedEnd: head.length + seam.length,
  };
  return trimWithMarks(
    head + seam + tail,
    marks.map((mark) => movedByEdit(mark, edit)),
  ).marks;
}
