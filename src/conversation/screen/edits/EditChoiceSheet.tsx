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
  /** The choice has been carried out. The sheet still slides away. */
  onDone: () => void;
  onClose: () => void;
}

/** Asks what becomes of an edited copy, and carries that out. */
export function EditChoiceSheet({ conversationId, choice, onDone, onClose }: EditChoiceSheetProps) {
  const { messageId, original, edited } = choice;
  const db = useDatabase();
  const { strings } = useAppLanguage();
  const [status, setStatus] = useState<"asking" | "busy" | "done">("asking");
  const video = edited.kind === "video";

  function end() {
    setStatus("done");
    onDone();
  }

  function update() {
    // The rows can still be pressed while the sheet slides away.
    if (status !== "asking") return;
    setStatus("busy");
    replaceAttachment(db, messageId, original, edited).then(end, (error) => {
      diagnostics.report("attachment_replace_failed", error);
      setStatus("asking");
      showAlert(video ? strings.videoEditResultFailed : strings.editResultFailed, strings.nothingChanged);
    });
  }

  function sendNew() {
    if (status !== "asking") return;
    if (!attachmentTray.hasRoomFor(conversationId, [edited])) return showAlert(strings.galleryTrayFull);
    attachmentTray.add(conversationId, [edited]);
    end();
  }

  return (
    <EditResultSheet
      kind={video ? "video" : "image"}
      open={status !== "done"}
      busy={status === "busy"}
      onUpdate={update}
      onSendNew={sendNew}
      onDiscard={end}
      onDismiss={onClose}
    />
  );
}
