import { assertMessageLength, EmptyMessageError, normalizeMessageText } from "@/domain";

/** The trimmed text of a message that can't do without one; refuses a blank or an overlong text. */
export function requiredText(text: string): string {
  const normalized = normalizeMessageText(text);
  if (normalized === null) throw new EmptyMessageError();
  assertMessageLength(normalized);
  return normalized;
}
