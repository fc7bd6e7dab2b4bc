import { assetsInHand } from "@/media/files/assetsInHand";
import type { AttachmentTrayItem } from "@/media/tray/attachmentTray";
import type { DatabaseClient } from "@/repositories/client";
import { currentAppLanguage } from "@/strings/language";
import { offerUndo } from "../../operations/undoBanner";

/** Puts the edited copy in a sent attachment's place, or only its caption, and offers to undo that. */
export async function replaceAttachment(
  db: DatabaseClient,
  messageId: string,
  originalId: string,
  edited: Pick<AttachmentTrayItem, "id" | "kind" | "caption">,
): Promise<void> {
  const { strings } = currentAppLanguage();
  // The undo needs it, and by then it may belong to no other message.
  assetsInHand.note(originalId);
  const before = await db.replaceMessageAsset({
    messageId,
    assetId: originalId,
    replacementId: edited.id,
    caption: edited.caption,
  });
  const video = edited.kind === "video";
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
    undo: () => db.undoReplaceMessageAsset({ messageId, editedId: edited.id, originalId, ...before }),
  });
}
