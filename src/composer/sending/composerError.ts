import { nameOf } from "@/lib/errors";
import type { StringKey } from "@/strings/table";

export const ERROR_TEXTS = {
  "too-long": "messageTooLong",
  "too-long-paste": "pasteCut",
  send: "sendError",
  edit: "editError",
  gone: "goneError",
  "reply-unavailable": "replyUnavailable",
  "continue-unavailable": "continueUnavailable",
} as const satisfies Record<string, StringKey>;

export type ComposerErrorKind = keyof typeof ERROR_TEXTS;

export interface ComposerError {
  kind: ComposerErrorKind;
  /** The error shows only while this message is edited; with null, only outside an edit. */
  editingMessageId: string | null;
}

type KindsByName = Partial<Record<string, ComposerErrorKind | "silent">>;

const ANY_FAILURE: KindsByName = {
  EmptyMessageError: "silent",
  SendInProgressError: "silent",
  MessageTooLongError: "too-long",
};
const SEND_FAILURES: KindsByName = {
  ...ANY_FAILURE,
  ReplyTargetUnavailableError: "reply-unavailable",
  ContinuationTargetUnavailableError: "continue-unavailable",
};
const EDIT_FAILURES: KindsByName = {
  ...ANY_FAILURE,
  ComposerModeError: "silent",
  MessageNotFoundError: "gone",
};

/** What the error line says after a failed send; null when it says nothing. */
export function errorOfSend(failure: unknown): ComposerError | null {
  const kind = SEND_FAILURES[nameOf(failure)] ?? "send";
  return kind === "silent" ? null : { kind, editingMessageId: null };
}

/** The same after a failed save. The edit of a message that is gone ends, so its error belongs to no edit. */
export function errorOfSave(failure: unknown, messageId: string): ComposerError | null {
  const kind = EDIT_FAILURES[nameOf(failure)] ?? "edit";
  return kind === "silent" ? null : { kind, editingMessageId: kind === "gone" ? null : messageId };
}
