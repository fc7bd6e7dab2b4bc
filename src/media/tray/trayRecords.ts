import { CONVERSATION_SELECTION_MAX } from "@/domain";
import { batchesOf } from "@/lib/batchesOf";
import { Storage, storageKeys } from "@/platform/storage/keyValue";
import type { DatabaseClient } from "@/repositories/client";
import { assetsInHand } from "../files/assetsInHand";
import { conversationsWithPages, keepPages } from "./keptPages";

const KEY_PREFIX = "composer-tray:";

export interface TrayRecord {
  id: string;
  caption?: string;
  sentWith?: string;
}

const isText = (value: unknown): value is string => typeof value === "string" && value !== "";

/** A record holds only what there is. */
export function trayRecord(id: string, caption: unknown, sentWith: unknown): TrayRecord {
  return { id, ...(isText(caption) && { caption }), ...(isText(sentWith) && { sentWith }) };
}

function recordsOf(element: unknown): TrayRecord[] {
  if (typeof element === "string") return [{ id: element }];
  const { id, caption, sentWith } = (element ?? {}) as Record<string, unknown>;
  return typeof id === "string" ? [trayRecord(id, caption, sentWith)] : [];
}

/** A conversation's stored tray; nothing when it is missing or can't be read. */
export function readTrayRecords(conversationId: string): TrayRecord[] {
  try {
    const stored: unknown = JSON.parse(Storage.getItemSync(KEY_PREFIX + conversationId) ?? "[]");
    return Array.isArray(stored) ? stored.flatMap(recordsOf) : [];
  } catch {
    return [];
  }
}

export function writeTrayIds(conversationId: string, records: readonly TrayRecord[]): void {
  try {
    if (records.length > 0) Storage.setItemSync(KEY_PREFIX + conversationId, JSON.stringify(records));
    else Storage.removeItemSync(KEY_PREFIX + conversationId);
    for (const { id } of records) assetsInHand.arrived(id);
  } catch {
    // The tray in memory goes on working.
    for (const { id } of records) assetsInHand.note(id);
  }
}

const storedTrays = (): string[] =>
  storageKeys()
    .filter((key) => key.startsWith(KEY_PREFIX))
    .map((key) => key.slice(KEY_PREFIX.length));

/** The assets of every stored tray, also of conversations that weren't opened since the start. */
export function storedTrayAssetIds(): string[] {
  return storedTrays()
    .flatMap(readTrayRecords)
    .map(({ id }) => id);
}

type Notebook = Pick<DatabaseClient, "selection" | "portable">;

/**
 * Nobody can open these any more, and what they hold would be kept for ever. While this notebook has no message, they
 * belong to one that the browser has lost, and the scanned pages are there again after a restore. What was in a tray
 * isn't, unless a message has the same file: a copy knows no others.
 */
export async function forgetErasedTrays({ selection, portable }: Notebook): Promise<void> {
  const waiting = [...storedTrays(), ...conversationsWithPages()];
  if (waiting.length === 0 || (await portable.lostConversations(waiting)).length > 0) return;
  for (const batch of batchesOf(waiting, CONVERSATION_SELECTION_MAX)) {
    const { entries } = await selection.getConversationSelection(batch);
    for (const { conversationId, invalidReason } of entries) {
      if (invalidReason !== "not_found") continue;
      writeTrayIds(conversationId, []);
      keepPages(conversationId, () => []);
    }
  }
}
