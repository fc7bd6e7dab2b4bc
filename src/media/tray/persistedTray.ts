import { useEffect } from "react";
import { createGeneration, type IsCurrent } from "@/lib/generation";
import type { Asset } from "@/repositories/client";
import {
  attachmentTray,
  type ConversationTray,
  setAttachmentTrayPersistence,
  useAttachmentTray,
} from "./attachmentTray";
import { readTrayRecords, trayRecord, writeTrayIds } from "./trayRecords";

export type AssetLookup = (assetId: string) => Promise<Asset | null | undefined>;

setAttachmentTrayPersistence((conversationId, assetIds) => {
  const captions = new Map(attachmentTray.get(conversationId).map(({ id, caption }) => [id, caption]));
  writeTrayIds(
    conversationId,
    assetIds.map((id) => trayRecord(id, captions.get(id))),
  );
});

/** Puts the stored items whose assets still exist into the tray. A failed lookup changes nothing. */
export async function restoreStoredTray(
  conversationId: string,
  findAsset: AssetLookup,
  isCurrent: IsCurrent,
): Promise<void> {
  const records = readTrayRecords(conversationId);
  const assets = await Promise.all(records.map(({ id }) => findAsset(id))).catch(() => null);
  if (!assets || !isCurrent()) return;
  const items = assets.flatMap((asset, index) => (asset ? [{ ...asset, ...records[index] }] : []));
  // A tray that refuses has changed meanwhile, and what is stored now is its own list.
  const taken = attachmentTray.restore(conversationId, items);
  if (taken && records.length > 0 && items.length === 0) writeTrayIds(conversationId, []);
}

/** A conversation's tray, kept across restarts. Without a lookup the stored one is neither restored nor removed. */
export function usePersistedAttachmentTray(
  conversationId: string,
  findAsset?: AssetLookup,
): ConversationTray {
  useEffect(() => {
    if (!findAsset) return;
    const restores = createGeneration();
    void restoreStoredTray(conversationId, findAsset, restores.next());
    return restores.cancel;
  }, [conversationId, findAsset]);
  return useAttachmentTray(conversationId);
}
