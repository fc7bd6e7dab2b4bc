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
 * Those of the conversations that a restore may still bring back: they aren't here, nor is any message. What the page
 * keeps for them may belong to a notebook that the browser has lost: an erased one takes its own along.
 */
export async function lostConversations(driver: SqlDriver, ids: readonly string[]): Promise<string[]> {
  const rows = await driver.getAllAsync<{ id: string }>(
    `SELECT value AS id FROM json_each(?) WHERE value NOT IN (SELECT id FROM conversations)
       AND NOT EXISTS (SELECT 1 FROM messages WHERE deleted_at_ms IS NULL)`,
    [toList(ids)],
  );
  return rows.map(({ id }) => id);
}

/** When each message of a copy was last changed, and each of its conversations last renamed, by id. */
export interface CopiedTexts {
  messages: Record<string, number>;
  titles: Record<string, number>;
}

/** How many of the messages are still here, outside the Recycle Bin, and how many texts only in an older version. */
export async function compareTexts(
  driver: SqlDriver,
  { messages, titles }: CopiedTexts,
): Promise<{ kept: number; outdated: number }> {
  const found = await driver.getFirstAsync<{ kept: number; outdated: number }>(
    `SELECT count(*) AS kept, count(*) FILTER (WHERE m.updated_at_ms < copy.value) + (
       SELECT count(*) FROM json_each(?2) copy CROSS JOIN conversations c ON c.id = copy.key
       WHERE c.deleted_at_ms IS NULL AND copy.value > (
         SELECT coalesce(max(created_at_ms), 0) FROM conversation_events
         WHERE conversation_id = c.id AND kind = 'conversation_renamed')) AS outdated
     FROM json_each(?1) copy CROSS JOIN messages m ON m.id = copy.key
       JOIN conversations c ON c.id = m.conversation_id
     WHERE m.deleted_at_ms IS NULL AND c.deleted_at_ms IS NULL`,
    [JSON.stringify(messages), JSON.stringify(titles)],
  );
  return found ?? { kept: 0, outdated: 0 };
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
