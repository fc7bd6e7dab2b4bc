import type { TextRange } from "@/domain";

/** Whether the range has whole-number bounds inside the text and covers something. */
export function isRangeOf(text: string, { start, end }: TextRange): boolean {
  return Number.isInteger(start) && Number.isInteger(end) && start >= 0 && start < end && end <= text.length;
}
