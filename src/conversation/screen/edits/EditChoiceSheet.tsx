/*
 * Offers the ways on from an edited attachment: replace the sent one, put the copy in the tray for
 * a new message, or discard it. Each ends in onDone, after which the owner passes a choice with
 * done set; that closes the sheet but keeps it mounted while it slides away. Dismissing calls
 * onClose instead.
 */
import { useState } from "react";
import { diagnostics } from "@/diagnostics/diagnostics";
import { EditResultSheet } from "@/media/editing/EditResultSheet";
import { attachmentTray } from "@/media/tray/attachmentTray";
import { showAlert } from "@/platform/alert";
import { useDatabase } from "@/shell/DatabaseProvider";
import { useAppLanguage } from "@/strings/useAppLanguage";
import type { EditChoice } from "./attachmentEdits";
import { replaceAttachment } from "./replaceAttachment";

interface EditChoiceSheetProps {
  conversationId: string;
  choice: EditChoice;
  onDone: () => void;
  onClose: () => void;
}

/** Asks what becomes of an edited copy, and carries that out. */
export function EditChoiceSheet({ conversationId, choice, onDone, onClose }: EditChoiceSheetProps) {
  const { messageId, original, edited, done } = choice;
  const db = useDatabase();
  const { strings } = useAppLanguage();
  const [busy, setBusy] = useState(false);
  const video = edited.kind === "video";

  function update() {
    // The rows can still be pressed while the sheet slides away.
    if (busy || done) return;
    setBusy(true);
    // The failure handler is the second argument of then, so it hears only of a failed
    // replacement, not of an error in onDone. Success leaves busy set, which blocks further
    // presses until done arrives.
    replaceAttachment(db, messageId, original, edited).then(onDone, (error) => {
      diagnostics.report("attachment_replace_failed", error);
      setBusy(false);
      showAlert(video ? strings.videoEditResultFailed : strings.editResultFailed, strings.nothingChanged);
    });
  }

  function sendNew() {
    if (busy || done) return;
    // Checked before anything changes: with a full tray the sheet stays open, and the person can
    // still replace or discard.
    if (!attachmentTray.hasRoomFor(conversationId, [edited])) return showAlert(strings.galleryTrayFull);
    attachmentTray.add(conversationId, [edited]);
    onDone();
  }

  return (
    <EditResultSheet
      kind={video ? "video" : "image"}
      open={!done}
      busy={busy}
      onUpdate={update}
      onSendNew={sendNew}
      onDiscard={onDone}
      onDismiss={onClose}
    />
  );
}
