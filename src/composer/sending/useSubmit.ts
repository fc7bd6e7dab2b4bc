import { useEffect, useRef, useState } from "react";
import { feelSuccess } from "@/design/haptics";
import { recordMessageSend } from "@/diagnostics/performanceProbes";
import { leaveEdit } from "@/drafts/leaveEdit";
import type { ComposerSession } from "@/drafts/types";
import { useLatestCallback } from "@/lib/useLatestCallback";
import { useOnChange } from "@/lib/useOnChange";
import { useStore } from "@/lib/useStore";
import { arrivals } from "@/media/tray/arrivals";
import { monotonicNow } from "@/platform/idle";
import type { ComposerProps } from "../composerProps";
import type { ChosenMentions } from "../mentions/useChosenMentions";
import type { ComposerLink } from "../useComposerLink";
import type { FieldControl } from "../useFieldControl";
import { attachmentsOnceStored } from "./attachmentsOnceStored";
import {
  type ComposerError,
  type ComposerErrorKind,
  draftInField,
  errorOfSave,
  errorOfSend,
} from "./composerError";
import { sendOptionsOf } from "./sendOptions";

type Host = Pick<
  ComposerProps,
  | "conversationId"
  | "sendMessage"
  | "editMessage"
  | "attachments"
  | "onAttachmentsSent"
  | "onMessageSent"
  | "onSentInVain"
>;

interface SubmitParts {
  session: ComposerSession;
  field: FieldControl;
  link: ComposerLink;
  mentions: ChosenMentions;
}

export interface Submit {
  /** The error that belongs to what the field shows now. */
  error: ComposerErrorKind | null;
  /** Sends the text, or saves it while an edit runs. */
  submit(): void;
  /** Leaves the edit, the reply or the continuation. */
  cancel(): void;
  /** Every change of the text ends the error, except one that was cut at the limit. */
  noteEdit(edit: { cut: boolean }): void;
}

/** Sending and saving, what follows them, and the error that they leave. */
export function useSubmit(host: Host, { session, field, link, mentions }: SubmitParts): Submit {
  const [error, setError] = useState<ComposerError | null>(null);
  const draft = useStore(session, draftInField);
  const say = (kind: ComposerErrorKind | null) =>
    setError(kind && { kind, draft: draftInField(session.getSnapshot()) });
  // Writing the edit's draft may be the first to find its message gone.
  const targetGone = useStore(session, ({ editTargetGone }) => editTargetGone);
  useOnChange(targetGone, () => targetGone && say("gone"));
  // A send takes a while, and is then reported to the host's newest callbacks.
  const latestHost = useLatestCallback(() => host);
  const onScreen = useRef(false);
  useEffect(() => {
    onScreen.current = true;
    return () => {
      onScreen.current = false;
    };
  }, []);

  /** Answers whether there is nothing to say about it. */
  function send(how: "send" | "sendHeld", attachments: ComposerProps["attachments"] = []) {
    const startedAt = monotonicNow();
    const { text, heldText } = session.getSnapshot();
    const chars = (how === "send" ? text : (heldText ?? "")).length;
    const options = sendOptionsOf(attachments);
    return session[how](host.sendMessage, options).then(
      (message) => {
        link.carryInto(message);
        mentions.carryInto(message);
        if (options?.assetIds) latestHost().onAttachmentsSent?.(options.assetIds);
        recordMessageSend(startedAt, { chars });
        feelSuccess();
        latestHost().onMessageSent?.(message);
        return true;
      },
      (failure) => {
        const found = errorOfSend(failure);
        say(found);
        return found === null;
      },
    );
  }

  /** Goes on when the composer has gone. */
  async function sendOnceStored() {
    session.hold();
    const attachments = await attachmentsOnceStored(host.conversationId);
    if (!attachments) session.returnHeld();
    const sent = attachments !== null && (await send("sendHeld", attachments));
    if (!sent && !onScreen.current) latestHost().onSentInVain?.();
  }

  function save(messageId: string) {
    return session.saveEdit(host.editMessage).then(mentions.carryInto, (failure) => {
      const found = errorOfSave(failure);
      // That ends the edit, so the error belongs to the draft beneath.
      if (found === "gone") session.abandonEdit(messageId);
      say(found);
    });
  }

  const submit = useLatestCallback(() => {
    const { sending, editingMessageId, heldText } = session.getSnapshot();
    if (sending || (editingMessageId === null && heldText !== null)) return;
    field.commitComposition();
    field.takeKeyboardFocus();
    const hadFocus = field.hasFocus();
    setError(null);
    if (editingMessageId === null && arrivals.get(host.conversationId).length > 0)
      return void sendOnceStored();
    const done = editingMessageId === null ? send("send", host.attachments) : save(editingMessageId);
    void done.then(() => hadFocus && field.focus());
  });

  return {
    error: error?.draft === draft ? error.kind : null,
    submit,
    cancel() {
      const { mode } = session.getSnapshot();
      field.takeKeyboardFocus();
      if (mode === "edit") leaveEdit(session);
      if (mode === "reply") session.cancelReply();
      if (mode === "continue") session.cancelContinue();
      setError(null);
    },
    noteEdit: ({ cut }) => say(cut ? "too-long-paste" : null),
  };
}
