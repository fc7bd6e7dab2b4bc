import { useState } from "react";
import { diagnostics } from "@/diagnostics/diagnostics";
import { EditResultSheet } from "@/media/editing/EditResultSheet";
import { assetsInHand } from "@/media/files/assetsInHand";
import { attachmentTray } from "@/media/tray/attachmentTray";
import { showAlert } from "@/platform/alert";
import { useDatabase } from "@/shell/DatabaseProvider";
import type { StringTable } from "@/strings/table";
import { useAppLanguage } from "@/strings/useAppLanguage";
import { offerUndo } from "../../operations/undoBanner";
import type { EditChoice } from "./attachmentEdits";

function offerOriginal(strings: StringTable, video: boolean, undo: () => Promise<unknown>): void {
  const kind = video ? "Video" : "Photo";
  offerUndo({
    topic: "attachment-edit",
    text: video ? strings.videoUpdated : strings.photoUpdated,
    icon: "check",
    label: strings[`undo${kind}Update`],
    hint: strings[`undo${kind}UpdateHint`],
    undoing: strings[`undoing${kind}Update`],
    undone: video ? strings.videoUpdateUndone : strings.photoUpdateUndone,
    failed: strings[`undo${kind}UpdateFailed`],
    failureCode: "attachment_undo_failed",
    undo,
  });
}

interface EditChoiceSheetProps {
  conversationId: string;
  choice: EditChoice;
  onClose: () => void;
}

/** Asks what becomes of an edited copy, and carries that out. */
export function EditChoiceSheet({ conversationId, choice, onClose }: EditChoiceSheetProps) {
  const { messageId, originalId, edited } = choice;
  const db = useDatabase();
  const { strings } = useAppLanguage();
  const [status, setStatus] = useState<"asking" | "busy" | "done">("asking");
  const video = edited.kind === "video";

  function update() {
    // The rows can still be pressed while the sheet slides away.
    if (status !== "asking") return;
    setStatus("busy");
    // The undo needs it, and by then it may belong to no other message.
    assetsInHand.note(originalId);
    db.replaceMessageAsset({
      messageId,
      assetId: originalId,
      replacementId: edited.id,
      caption: edited.caption,
    }).then(
      (before) => {
        setStatus("done");
        const undo = { messageId, editedId: edited.id, originalId, ...before };
        offerOriginal(strings, video, () => db.undoReplaceMessageAsset(undo));
      },
      (error) => {
        diagnostics.report("attachment_replace_failed", error);
        setStatus("asking");
        showAlert(video ? strings.videoEditResultFailed : strings.editResultFailed, strings.nothingChanged);
      },
    );
  }

  function sendNew() {
    if (status !== "asking") return;
    if (!attachmentTray.hasRoomFor(conversationId, [edited])) return showAlert(strings.galleryTrayFull);
    attachmentTray.add(conversationId, [edited]);
    setStatus("done");
  }

  return (
    <EditResultSheet
      kind={video ? "video" : "image"}
      open={status !== "done"}
      busy={status === "busy"}
      onUpdate={update}
      onSendNew={sendNew}
      onDismiss={onClose}
    />
  );
}
