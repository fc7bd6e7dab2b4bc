import { useEffect, useState } from "react";
import { createGeneration, type IsCurrent } from "@/lib/generation";
import type { AssetRepository, MessageRepository } from "@/repositories/client";
import {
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

setAttachmentTrayPersistence((conversationId, items) =>
  writeTrayIds(
    conversationId,
    items.map(({ id, caption, sentWith }) => trayRecord(id, caption, sentWith)),
  ),
);

async function findItem({ assets, messages }: TraySource, { id, caption, sentWith }: TrayRecord) {
  // Not by whether any message has the file: the same photo may be attached again on purpose.
  if (sentWith && (await messages.getMessage(sentWith))) return null;
  const asset = await assets.getAsset(id);
  return asset && { ...asset, caption };
}

/**
 * Puts the stored items that still exist and weren't sent into the tray. A failed lookup changes nothing, and is
 * answered with false.
 */
export async function restoreStoredTray(
  conversationId: string,
  source: TraySource,
  isCurrent: IsCurrent,
): Promise<boolean> {
  const records = readTrayRecords(conversationId);
  const found = await Promise.all(records.map((record) => findItem(source, record))).catch(() => null);
  if (!found) return false;
  if (!isCurrent()) return true;
  const items = found.filter((item) => item !== null);
  // A tray that refuses has changed meanwhile, and what is stored now is its own list.
  const taken = attachmentTray.restore(conversationId, items);
  if (taken && records.length > 0 && items.length === 0) writeTrayIds(conversationId, []);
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
