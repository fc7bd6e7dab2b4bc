import type { ComposerSnapshot } from "@/drafts/types";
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
  /** The error shows only while the field holds this draft. */
  draft: string;
}

/** Names the draft that the field holds: an edit, that of an open focus, or the conversation's own. */
export const draftInField = (snapshot: ComposerSnapshot): string =>
  [
    snapshot.editingMessageId,
    snapshot.focusKind,
    snapshot.focusOriginMessageId ?? snapshot.continueFocusMessageId,
  ].join();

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
export function errorOfSend(failure: unknown): ComposerErrorKind | null {
  const kind = SEND_FAILURES[nameOf(failure)] ?? (seemsOutOfRoom(failure) ? "send-no-room" : "send");
  return kind === "silent" ? null : kind;
}

/** The same after a failed save. */
export function errorOfSave(failure: unknown): ComposerErrorKind | null {
  const kind = EDIT_FAILURES[nameOf(failure)] ?? (seemsOutOfRoom(failure) ? "edit-no-room" : "edit");
  return kind === "silent" ? null : kind;
}
