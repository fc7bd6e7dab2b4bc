import { arrivals } from "@/media/tray/arrivals";
import { type AttachmentTrayItem, attachmentTray } from "@/media/tray/attachmentTray";

/**
 * What the tray holds at this moment, as soon as the files that are still being copied have arrived. What is chosen
 * later belongs to the next message. Null when a file can't be had: the person should see that before anything is sent.
 */
export async function attachmentsOnceStored(
  conversationId: string,
): Promise<readonly AttachmentTrayItem[] | null> {
  const ids = attachmentTray.get(conversationId).map(({ id }) => id);
  for (const outcome of await Promise.all(arrivals.get(conversationId).map((arrival) => arrival.outcome))) {
    if (typeof outcome === "string") return null;
    if (outcome) ids.push(outcome.id);
  }
  return attachmentTray.get(conversationId).filter(({ id }) => ids.includes(id));
}
