import type { SqlDriver } from "@/database";
import { MAX_MOVE_GROUP } from "@/domain";
import { LIST, toList } from "../sqlList";

/** Every message at the other end of a reply, a continuation or a merge of the listed ones. */
const NEIGHBOURS = `
  SELECT target_message_id AS id FROM message_relations
  WHERE source_message_id IN ${LIST} AND relation_type IN ('reply', 'continuation')
  UNION
  SELECT source_message_id FROM message_relations
  WHERE target_message_id IN ${LIST} AND relation_type IN ('reply', 'continuation')
  UNION
  SELECT g.destination_message_id FROM message_merge_sources s JOIN message_merges g ON g.id = s.merge_id
  WHERE s.source_message_id IN ${LIST}
  UNION
  SELECT s.source_message_id FROM message_merges g JOIN message_merge_sources s ON s.merge_id = g.id
  WHERE g.destination_message_id IN ${LIST}`;

export interface ConnectedGroup {
  /** Deleted messages included, in the order found. */
  ids: string[];
  /** The number of those that aren't deleted. */
  live: number;
}

/**
 * The messages and all that are linked to them. The walk stops after the level with which the live ones pass
 * the limit.
 */
export async function readGroup(
  driver: SqlDriver,
  messageIds: readonly string[],
  limit = MAX_MOVE_GROUP,
): Promise<ConnectedGroup> {
  const found = new Set(messageIds);
  let frontier = [...messageIds];
  let live = 0;
  while (frontier.length > 0) {
    const list = toList(frontier);
    const level = await driver.getFirstAsync<{ live: number }>(
      `SELECT count(*) AS live FROM messages WHERE id IN ${LIST} AND deleted_at_ms IS NULL`,
      [list],
    );
    live += level?.live ?? 0;
    if (live > limit) break;
    const neighbours = await driver.getAllAsync<{ id: string }>(NEIGHBOURS, [list]);
    frontier = neighbours.map(({ id }) => id).filter((id) => !found.has(id));
    for (const id of frontier) found.add(id);
  }
  return { ids: [...found], live };
}

/** One of the messages that has an edit session, if any has. */
export async function editingMember(
  driver: SqlDriver,
  messageIds: readonly string[],
): Promise<string | null> {
  const session = await driver.getFirstAsync<{ message_id: string }>(
    `SELECT message_id FROM edit_sessions WHERE message_id IN ${LIST}`,
    [toList(messageIds)],
  );
  return session?.message_id ?? null;
}

/** Whether a message linked to one of the group stands outside the given conversation. */
export async function hasLinkOutside(
  driver: SqlDriver,
  group: readonly string[],
  conversationId: string,
): Promise<boolean> {
  const outsider = await driver.getFirstAsync(
    `SELECT 1 FROM messages WHERE id IN (${NEIGHBOURS}) AND conversation_id <> ?2`,
    [toList(group), conversationId],
  );
  return outsider !== null;
}
