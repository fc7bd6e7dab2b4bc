import { assetsInHand } from "@/media/files/assetsInHand";
import type { AttachmentTrayItem } from "@/media/tray/attachmentTray";
import { inPlaceOf } from "@/media/viewer/host";
import type { Asset, DatabaseClient } from "@/repositories/client";
import { currentAppLanguage } from "@/strings/language";
import { captionChangeTexts } from "@/strings/web/viewer";
import { offerUndo } from "../../operations/undoBanner";

function wordsOf(kind: "Photo" | "Video") {
  const { strings } = currentAppLanguage();
  return {
    text: kind === "Video" ? strings.videoUpdated : strings.photoUpdated,
    label: strings[`undo${kind}Update`],
    hint: strings[`undo${kind}UpdateHint`],
    undoing: strings[`undoing${kind}Update`],
    undone: kind === "Video" ? strings.videoUpdateUndone : strings.photoUpdateUndone,
    failed: strings[`undo${kind}UpdateFailed`],
  };
}

/**
 * Puts the edited copy in a sent attachment's place, or only its caption, and offers to undo that. By now another one
 * may stand there: somebody has undone the edit before.
 */
export async function replaceAttachment(
  db: DatabaseClient,
  messageId: string,
  original: Pick<Asset, "id" | "position">,
  edited: Pick<AttachmentTrayItem, "id" | "kind" | "caption">,
): Promise<void> {
  const message = await db.messages.getMessage(messageId);
  const replaced = inPlaceOf(original, message?.assets) ?? original;
  // An editor in which nothing was drawn answers the photo itself, with other words.
  const onlyCaption = edited.id === original.id;
  const [originalId, editedId] = [replaced.id, onlyCaption ? replaced.id : edited.id];
  // The undo needs it, and by then it may belong to no other message.
  assetsInHand.note(originalId);
  const before = await db.replaceMessageAsset({
    messageId,
    assetId: originalId,
    replacementId: editedId,
    caption: edited.caption,
  });
  offerUndo({
    ...(onlyCaption
      ? captionChangeTexts(currentAppLanguage().tag)
      : wordsOf(edited.kind === "video" ? "Video" : "Photo")),
    topic: "attachment-edit",
    icon: "check",
    failureCode: "attachment_undo_failed",
    undo: () => db.undoReplaceMessageAsset({ messageId, editedId, originalId, ...before }),
  });
}
