import {
  type PortableSnapshot,
  REMOVE_EVENTS_OF_ERASED,
  RestoreTargetNotEmptyError,
  rebuildFlowIndex,
  rebuildSearchIndex,
  type SqlDriver,
  writeSnapshot,
} from "@/database";
import { type RepositoryContext, withTransaction } from "../context";
import { LIST, toList } from "../sqlList";
import { eraseConversations } from "../trash/erase";
import { renewOwnerId } from "./ownerId";

const holdsText = (table: string, column: string) =>
  `EXISTS (SELECT 1 FROM ${table} WHERE trim(${column}, char(32, 9, 10, 13)) <> '')`;

/**
 * Whether nothing is here that a person wrote and can still get at; the Recycle Bin counts. Every first launch
 * makes a conversation, so a notebook is never empty. `unsentAssetIds` are the attachments that wait in a tray.
 */
export async function isBlank(driver: SqlDriver, unsentAssetIds: readonly string[]): Promise<boolean> {
  const found = await driver.getFirstAsync(
    `SELECT 1 WHERE EXISTS (SELECT 1 FROM messages WHERE deleted_at_ms IS NULL)
       OR ${holdsText("conversations", "title")} OR ${holdsText("drafts", "text")}
       OR ${holdsText("focus_drafts", "text")}
       OR EXISTS (SELECT 1 FROM assets WHERE id IN ${LIST}) AND EXISTS (SELECT 1 FROM conversations)`,
    [toList(unsentAssetIds)],
  );
  return found === null;
}

/**
 * Whether there is any conversation, also in the Recycle Bin. Without one, what the page keeps for conversations may
 * belong to a notebook that the browser has lost: an erased one takes its own along.
 */
export async function hasConversations(driver: SqlDriver): Promise<boolean> {
  return (await driver.getFirstAsync("SELECT 1 FROM conversations LIMIT 1")) !== null;
}

/** How many of these messages are still here, outside the Recycle Bin. */
export async function countLiveMessages(driver: SqlDriver, messageIds: readonly string[]): Promise<number> {
  const found = await driver.getFirstAsync<{ count: number }>(
    `SELECT count(*) AS count FROM messages m JOIN conversations c ON c.id = m.conversation_id
     WHERE m.deleted_at_ms IS NULL AND c.deleted_at_ms IS NULL AND m.id IN ${LIST}`,
    [toList(messageIds)],
  );
  return found?.count ?? 0;
}

async function eraseTrash(ctx: RepositoryContext): Promise<void> {
  const trashed = await ctx.driver.getAllAsync<{ id: string }>(
    "SELECT id FROM conversations WHERE deleted_at_ms IS NOT NULL",
  );
  await eraseConversations(
    ctx,
    trashed.map((row) => row.id),
  );
}

export interface RestoredNotebook {
  /** The storage keys of the blank notebook's left-over assets, whose files no row names any more. */
  releasedKeys: string[];
}

/** Puts the snapshot in the place of a blank notebook: all or nothing, and without an event. */
export function restoreSnapshot(
  ctx: RepositoryContext,
  snapshot: PortableSnapshot,
  unsentAssetIds: readonly string[],
  ownerId: string,
): Promise<RestoredNotebook> {
  return withTransaction(ctx, async (ctx) => {
    const { driver } = ctx;
    if (!(await isBlank(driver, unsentAssetIds))) throw new RestoreTargetNotEmptyError();
    const leftOver = await driver.getAllAsync<{ key: string }>("SELECT storage_key AS key FROM assets");
    await driver.runAsync("UPDATE conversations SET deleted_at_ms = ?", [ctx.clock.now()]);
    await eraseTrash(ctx);
    await driver.execAsync("DELETE FROM asset_text_marks; DELETE FROM assets; DELETE FROM tags");

    await writeSnapshot(driver, snapshot);
    // A copy keeps no word of the Recycle Bin, so its conversations would come back as nameless shells.
    await eraseTrash(ctx);
    await driver.execAsync(REMOVE_EVENTS_OF_ERASED);
    await rebuildSearchIndex(driver);
    await rebuildFlowIndex(driver);

    // It is another notebook now: no folder that the blank one saved to is its own.
    await renewOwnerId(ctx, ownerId);

    const keptKeys = new Set(snapshot.tables.assets.map((row) => row.storage_key));
    return { releasedKeys: leftOver.map((row) => row.key).filter((key) => !keptKeys.has(key)) };
  });
}
