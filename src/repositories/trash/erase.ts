import { removeConversationsSearchDocuments, type SqlDriver } from "@/database";
import { CONVERSATION_SELECTION_MAX } from "@/domain";
import type { Asset } from "../assets/records";
import { ASSET_COLUMNS, type AssetRow } from "../assets/rows";
import { markCollected, shownByConversations } from "../assets/use";
import type { RepositoryContext } from "../context";
import { LIST, toList } from "../sqlList";

/** The messages of the conversations whose ids are bound as the first parameter. */
export const THEIR_MESSAGES = `(SELECT id FROM messages WHERE conversation_id IN ${LIST})`;
const THOSE_IN_TRASH = `(SELECT id FROM conversations WHERE id IN ${LIST} AND deleted_at_ms IS NOT NULL)`;
const THEIR_MERGES = `(SELECT id FROM message_merges WHERE destination_message_id IN ${THEIR_MESSAGES})`;

/** Foreign keys are enforced, so every row goes before the one that it refers to. */
const ERASED_ROWS: [table: string, condition: string][] = [
  ["message_flow_index", `message_id IN ${THEIR_MESSAGES} OR point_message_id IN ${THEIR_MESSAGES}`],
  ["message_relations", `source_message_id IN ${THEIR_MESSAGES} OR target_message_id IN ${THEIR_MESSAGES}`],
  ["message_merge_sources", `source_message_id IN ${THEIR_MESSAGES} OR merge_id IN ${THEIR_MERGES}`],
  ["message_merges", `destination_message_id IN ${THEIR_MESSAGES}`],
  ["message_marks", `message_id IN ${THEIR_MESSAGES}`],
  ["message_text_marks", `message_id IN ${THEIR_MESSAGES}`],
  ["message_assets", `message_id IN ${THEIR_MESSAGES}`],
  ["message_mentions", `message_id IN ${THEIR_MESSAGES} OR target_message_id IN ${THEIR_MESSAGES}`],
  ["conversation_tags", `conversation_id IN ${LIST}`],
  ["connected_move_scope", `message_id IN ${THEIR_MESSAGES}`],
  ["edit_sessions", `conversation_id IN ${LIST} OR message_id IN ${THEIR_MESSAGES}`],
  ["focus_drafts", `conversation_id IN ${LIST} OR origin_message_id IN ${THEIR_MESSAGES}`],
  ["conversation_events", `conversation_id IN ${LIST} OR message_id IN ${THEIR_MESSAGES}`],
  ["drafts", `conversation_id IN ${LIST}`],
  ["messages", `conversation_id IN ${LIST}`],
  ["conversation_members", `conversation_id IN ${LIST}`],
  ["conversations", `id IN ${LIST} AND deleted_at_ms IS NOT NULL`],
];

/** The first ones of those that were deleted before that time, as many as one command takes. */
export async function readDeletedBefore(driver: SqlDriver, cutoff: number): Promise<string[]> {
  const rows = await driver.getAllAsync<{ id: string }>(
    `SELECT id FROM conversations WHERE deleted_at_ms < ?
     ORDER BY deleted_at_ms, id LIMIT ${CONVERSATION_SELECTION_MAX}`,
    [cutoff],
  );
  return rows.map(({ id }) => id);
}

/**
 * The attachments that only messages of these conversations carry, that no other conversation shows and nobody uses
 * elsewhere.
 */
export function readOwnAssets(
  driver: SqlDriver,
  conversationIds: readonly string[],
  inUseElsewhere: readonly string[] = [],
): Promise<AssetRow[]> {
  return driver.getAllAsync<AssetRow>(
    `SELECT ${ASSET_COLUMNS} FROM assets a
     WHERE a.id IN (SELECT asset_id FROM message_assets WHERE message_id IN ${THEIR_MESSAGES})
       AND a.id NOT IN (SELECT value FROM json_each(?2))
       AND a.id NOT IN ${shownByConversations(`id NOT IN ${THOSE_IN_TRASH}`)}
       AND NOT EXISTS (
         SELECT 1 FROM message_assets ma JOIN messages m ON m.id = ma.message_id
         WHERE ma.asset_id = a.id AND m.conversation_id NOT IN ${THOSE_IN_TRASH})
     ORDER BY a.id`,
    [toList(conversationIds), toList(inUseElsewhere)],
  );
}

/**
 * Removes every row of conversations that are in the trash, inside the caller's transaction. Answers their own
 * attachments, which are then collected.
 */
export async function eraseConversations(
  ctx: RepositoryContext,
  conversationIds: string[],
  inUseElsewhere: readonly string[] = [],
): Promise<Asset[]> {
  if (conversationIds.length === 0) return [];
  const { driver } = ctx;
  const params = [toList(conversationIds)];
  const own = await readOwnAssets(driver, conversationIds, inUseElsewhere);
  await removeConversationsSearchDocuments(driver, conversationIds);
  for (const [table, condition] of ERASED_ROWS) {
    await driver.runAsync(`DELETE FROM ${table} WHERE ${condition}`, params);
  }
  return markCollected(ctx, own);
}
