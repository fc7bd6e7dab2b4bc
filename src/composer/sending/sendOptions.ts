import type { SendOptions } from "@/drafts/types";
import type { AttachmentTrayItem } from "@/media/tray/attachmentTray";

/** The tray as a send carries it: its ids in order, and the captions that say something. */
export function sendOptionsOf(
  attachments: readonly Pick<AttachmentTrayItem, "id" | "caption">[],
): SendOptions | undefined {
  if (attachments.length === 0) return undefined;
  const captions = attachments.flatMap(({ id, caption }) => (caption?.trim() ? [[id, caption.trim()]] : []));
  return { assetIds: attachments.map(({ id }) => id), assetCaptions: Object.fromEntries(captions) };
}
