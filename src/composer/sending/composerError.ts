import { nameOf } from "@/lib/errors";
import { seemsOutOfRoom } from "@/platform/storage/fullDisk";
import type { AppLanguage } from "@/strings/language";
import type { StringKey } from "@/strings/table";
import { joinSentences } from "@/strings/template";
import { fullDiskTexts } from "@/strings/web/fullDisk";

const ERROR_TEXTS = {
  "too-long": "messageTooLong",
  "too-long-paste": "pasteCut",
  send: "sendError",
  edit: "editError",
  gone: "goneError",
  "reply-unavailable": "replyUnavailable",
  "continue-unavailable": "continueUnavailable",
} as const satisfies Record<string, StringKey>;

export type ComposerErrorKind = keyof typeof ERROR_TEXTS | "send-no-room" | "edit-no-room";

export interface ComposerError {
  kind: ComposerErrorKind;
  /** The error shows only while this message is edited; with null, only outside an edit. */
  editingMessageId: string | null;
}

export function errorText(kind: ComposerErrorKind, { strings, tag }: AppLanguage): string {
  const { messageNotSent, editNotSaved, makeRoom } = fullDiskTexts(tag);
  if (kind === "send-no-room") return joinSentences(messageNotSent, makeRoom);
  if (kind === "edit-no-room") return joinSentences(editNotSaved, makeRoom);
  return strings[ERROR_TEXTS[kind]];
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
  const kind = SEND_FAILURES[nameOf(failure)] ?? (seemsOutOfRoom(failure) ? "send-no-room" : "send");
  return kind === "silent" ? null : { kind, editingMessageId: null };
}

/** The same after a failed save. The edit of a message that is gone ends, so its error belongs to no edit. */
export function errorOfSave(failure: unknown, messageId: string): ComposerError | null {
  const kind = EDIT_FAILURES[nameOf(failure)] ?? (seemsOutOfRoom(failure) ? "edit-no-room" : "edit");
  return kind === "silent" ? null : { kind, editingMessageId: kind === "gone" ? null : messageId };
}
