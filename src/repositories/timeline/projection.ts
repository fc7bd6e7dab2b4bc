/*
 * Reads a conversation's timeline as pages, as a window around a target, or as a patch for one
 * changed message. Each way fetches rows with the shared item select and sends them through the
 * same mapping, so an item looks the same however it was loaded. Pages and windows filter by the
 * anchor rule in SQL, while lookups by id also fetch messages without an item and rely on the
 * row's flag to drop them.
 */
import type { RepositoryContext } from "../context";
import { cursorParams, keysetSql, type PageDirection } from "../paging";
import { MESSAGE_JOINS } from "../records/messageSelect";
import type { MessageCursor } from "../records/types";
import { LIST, toList } from "../sqlList";
import { IS_ITEM_ANCHOR_SQL } from "./anchorRule";
import { type TimelineItemRow, timelineItemSelect, toTimelineItems } from "./items";
import { isLive, readPlacement, resolveTimelineAnchor } from "./placement";
import type { AffectedItems, ItemWindow, TimelineItem } from "./types";

const DEFAULT_WINDOW_RADIUS = 25;
/**
 * The query fetches up to 51 dependents, one more than are patched, so that the extra one reveals
 * an overflow. `later_step` has a limit of 52 because it also holds the message itself.
 */
const MAX_PATCHED_DEPENDENTS = 50;

/**
 * `timelineItemSelect(true)` sets the flag to 1 unchecked, so the anchor rule and the deletion
 * test in this WHERE must stay.
 */
const ANCHORS_SQL = `${timelineItemSelect(true)}
  WHERE m.conversation_id = ? AND m.deleted_at_ms IS NULL AND ${IS_ITEM_ANCHOR_SQL}`;
const PAGE_SQL = {
  older: `${ANCHORS_SQL} AND ${keysetSql("older")}`,
  newer: `${ANCHORS_SQL} AND ${keysetSql("newer")}`,
};
/**
 * Has no filter on conversation, deletion or anchor rule: callers must look at `is_item_anchor`.
 */
const BY_ID_SQL = `${timelineItemSelect()} WHERE m.id IN ${LIST}`;
/**
 * The conversation is bound as ?2, so the id list has to come first in the parameters.
 */
const WITH_ITEM_SQL = `SELECT m.id FROM messages m ${MESSAGE_JOINS}
  WHERE m.id IN ${LIST} AND m.conversation_id = ?2 AND m.deleted_at_ms IS NULL AND ${IS_ITEM_ANCHOR_SQL}`;

/** What the message answers or continues, then its dependents: all that quote, count or contain it. */
const CONCERNED_SQL = `WITH RECURSIVE later_step (id) AS (
    SELECT ?1
    UNION
    SELECT link.source_message_id FROM later_step
    JOIN message_relations link ON link.target_message_id = later_step.id AND link.relation_type = 'continuation'
    LIMIT ${MAX_PATCHED_DEPENDENTS + 2}
  ),
  combined (id) AS (
    SELECT ?1
    UNION
    SELECT merge.destination_message_id FROM combined
    JOIN message_merge_sources part ON part.source_message_id = combined.id
    JOIN message_merges merge ON merge.id = part.merge_id
  )
  SELECT 0 AS is_dependent, target_message_id AS id FROM message_relations
    WHERE source_message_id = ?1 AND relation_type IN ('reply', 'continuation')
  UNION ALL
  SELECT * FROM (SELECT 1, id FROM (
    SELECT id FROM combined
    UNION
    SELECT id FROM later_step
    UNION
    SELECT source_message_id FROM message_relations WHERE target_message_id = ?1 AND relation_type = 'reply')
    WHERE id <> ?1 LIMIT ${MAX_PATCHED_DEPENDENTS + 1})`;

export type TimelineProjectionRepository = ReturnType<typeof createTimelineProjectionRepository>;

/** Every page runs oldest first and is full unless the conversation ends there. */
export function createTimelineProjectionRepository({ driver }: RepositoryContext) {
  async function pageRows(
    conversationId: string,
    cursor: MessageCursor | null,
    direction: PageDirection,
    limit: number,
  ) {
    // The order follows the placeholders: conversation, then cursor, then limit.
    const params = [conversationId, ...cursorParams(cursor, direction), limit];
    const rows = await driver.getAllAsync<TimelineItemRow>(PAGE_SQL[direction], params);
    // Older pages are read backwards from the cursor, so they are turned round to run oldest
    // first.
    return direction === "older" ? rows.reverse() : rows;
  }

  async function itemsOf(rows: readonly TimelineItemRow[]): Promise<TimelineItem[]> {
    // Drops nothing from a page, whose rows all carry the flag; it matters for rows fetched by id.
    return (await toTimelineItems(driver, rows)).filter((item) => item !== null);
  }

  const page = async (...args: Parameters<typeof pageRows>) => itemsOf(await pageRows(...args));

  const rowsById = (ids: readonly string[]) => driver.getAllAsync<TimelineItemRow>(BY_ID_SQL, [toList(ids)]);

  return {
    // A null cursor with direction "older" starts at the newest end.
    getLatestItems: (conversationId: string, limit: number) => page(conversationId, null, "older", limit),

    getItemsBefore: (conversationId: string, cursor: MessageCursor, limit: number) =>
      page(conversationId, cursor, "older", limit),

    getItemsAfter: (conversationId: string, cursor: MessageCursor, limit: number) =>
      page(conversationId, cursor, "newer", limit),

    /** Those of the messages that have an item of their own in the conversation. */
    async getIdsWithItem(conversationId: string, messageIds: readonly string[]): Promise<string[]> {
      const params = [toList(messageIds), conversationId];
      return (await driver.getAllAsync<{ id: string }>(WITH_ITEM_SQL, params)).map(({ id }) => id);
    },

    /** The items around the one that carries the target; null when the target can't be shown there. */
    async getItemWindow(
      targetMessageId: string,
      radius = DEFAULT_WINDOW_RADIUS,
      options: { conversationId?: string } = {},
    ): Promise<ItemWindow | null> {
      const target = await readPlacement(driver, targetMessageId);
      // Without the option the target's own conversation is compared with itself and passes.
      if (!isLive(target) || (options.conversationId ?? target.conversationId) !== target.conversationId)
        return null;
      const anchorId = await resolveTimelineAnchor(driver, target, targetMessageId);
      const [anchor] = anchorId === null ? [] : await rowsById([anchorId]);
      // Covers both a search that reached no anchor and a row that the anchor rule doesn't accept.
      if (anchor?.is_item_anchor !== 1) return null;
      const cursor = { createdAt: anchor.created_at_ms, id: anchor.id };
      // `radius` counts for each side and isn't made up on the other: with radius 2 and one older
      // item, the window has at most 4 items.
      const [older, newer] = await Promise.all([
        pageRows(anchor.conversation_id, cursor, "older", radius),
        pageRows(anchor.conversation_id, cursor, "newer", radius),
      ]);
      const items = await itemsOf([...older, anchor, ...newer]);
      // `older.length` is the anchor's index because each older row becomes exactly one item.
      // `placement` is that of the target, which may sit inside the anchor's item.
      return { items, targetIndex: older.length, targetMessageId, placement: target.placement };
    },

    /** Every item that a change to the message may have changed, so that a loaded timeline can patch itself. */
    async getItemsAffectedBy(messageId: string): Promise<AffectedItems> {
      const concerned = await driver.getAllAsync<{ is_dependent: number; id: string }>(CONCERNED_SQL, [
        messageId,
      ]);
      const targets = concerned.filter((row) => !row.is_dependent).map((row) => row.id);
      const dependents = concerned.filter((row) => row.is_dependent).map((row) => row.id);
      // The Set drops repeats, such as a message that is both a target and a dependent. The
      // message comes first and its targets aren't capped, so a cut can remove dependents alone.
      const ids = [...new Set([messageId, ...targets, ...dependents.slice(0, MAX_PATCHED_DEPENDENTS)])];
      const rows = await rowsById(ids);
      const items = new Map((await itemsOf(rows)).map((item) => [item.key, item]));
      // A null `item` means that the message has no item of its own now. An unknown id gives a
      // null conversation and a single update without an item.
      return {
        conversationId: rows.find((row) => row.id === messageId)?.conversation_id ?? null,
        updates: ids.map((id) => ({ messageId: id, item: items.get(id) ?? null })),
        reloadWindow: dependents.length > MAX_PATCHED_DEPENDENTS,
      };
    },
  };
}
