import { useEffect, useState } from "react";
import { createGeneration, type IsCurrent } from "@/lib/generation";
import type { AssetRepository, MessageRepository } from "@/repositories/client";
import {
  type AttachmentTrayItem,
  attachmentTray,
  type ConversationTray,
  setAttachmentTrayPersistence,
  useAttachmentTray,
} from "./attachmentTray";
import { readTrayRecords, type TrayRecord, trayRecord, writeTrayIds } from "./trayRecords";

/** Where it is looked up what a stored tray still holds. */
export interface TraySource {
  assets: Pick<AssetRepository, "getAsset">;
  messages: Pick<MessageRepository, "getMessage">;
}

/**
 * What each conversation's stored list holds that isn't in its tray yet: it wasn't looked up, or found no room. It stays
 * stored, whatever the tray does.
 */
const unread = new Map<string, readonly TrayRecord[]>();

function unreadOf(conversationId: string): readonly TrayRecord[] {
  const records = unread.get(conversationId) ?? readTrayRecords(conversationId);
  unread.set(conversationId, records);
  return records;
}

const isIn =
  (list: readonly { id: string }[]) =>
  ({ id }: { id: string }) =>
    list.some((each) => each.id === id);

function storeTray(conversationId: string, items: readonly AttachmentTrayItem[]): void {
  const records = items.map(({ id, caption, sentWith }) => trayRecord(id, caption, sentWith));
  // What is in both would come back once it was sent or removed.
  const isHeld = isIn(items);
  const left = unreadOf(conversationId).filter((record) => !isHeld(record));
  unread.set(conversationId, left);
  writeTrayIds(conversationId, [...records, ...left]);
}
setAttachmentTrayPersistence(storeTray);

async function findItem({ assets, messages }: TraySource, { id, caption, sentWith }: TrayRecord) {
  // Not by whether any message has the file: the same photo may be attached again on purpose.
  if (sentWith && (await messages.getMessage(sentWith))) return null;
  const asset = await assets.getAsset(id);
  return asset && { ...asset, caption };
}

/**
 * Puts the stored items that still exist and weren't sent into the tray. When they can't be looked up, it answers false
 * and changes nothing, so that the next call finds them.
 */
export async function restoreStoredTray(
  conversationId: string,
  source: TraySource,
  isCurrent: IsCurrent,
): Promise<boolean> {
  const records = unreadOf(conversationId);
  if (records.length === 0) return true;
  const lookUp = () => Promise.all(records.map((record) => findItem(source, record)));
  const found = await lookUp()
    .catch(lookUp)
    .catch(() => null);
  if (!found) return false;
  if (!isCurrent()) return true;
  // Another call may have been faster, or a photo been added again, and both be sent by now.
  const waiting = unreadOf(conversationId);
  const items = found.filter((item) => item !== null).filter(isIn(waiting));
  unread.set(conversationId, waiting.filter(isIn(items)));
  attachmentTray.add(conversationId, items);
  storeTray(conversationId, attachmentTray.get(conversationId));
  return true;
}

/** A conversation's tray, kept across restarts. It is `settled` once the stored items are in it, or can't be found. */
export function usePersistedAttachmentTray(
  conversationId: string,
  source: TraySource,
): ConversationTray & { settled: boolean } {
  const [settled, setSettled] = useState(false);
  useEffect(() => {
    const restores = createGeneration();
    const isCurrent = restores.next();
    void restoreStoredTray(conversationId, source, isCurrent).then(() => isCurrent() && setSettled(true));
    return restores.cancel;
  }, [conversationId, source]);
  return { ...useAttachmentTray(conversationId), settled };
}
