import type { RepositoryContext } from "../context";
import { cursorParams, keysetSql, type PageDirection } from "../paging";
import type { MessageCursor } from "../records/types";
import { LIST, toList } from "../sqlList";
import { IS_ITEM_ANCHOR_SQL } from "./anchorRule";
import { type TimelineItemRow, timelineItemSelect, toTimelineItems } from "./items";
import { isLive, readPlacement, resolveTimelineAnchor } from "./placement";
import type { AffectedItems, ItemWindow, TimelineItem } from "./types";

const DEFAULT_WINDOW_RADIUS = 25;
const MAX_PATCHED_CHILDREN = 50;

const ANCHORS_SQL = `${timelineItemSelect(true)}
  WHERE m.conversation_id = ? AND m.deleted_at_ms IS NULL AND ${IS_ITEM_ANCHOR_SQL}`;
const PAGE_SQL = {
  older: `${ANCHORS_SQL} AND ${keysetSql("older")}`,
  newer: `${ANCHORS_SQL} AND ${keysetSql("newer")}`,
};
const BY_ID_SQL = `${timelineItemSelect()} WHERE m.id IN ${LIST}`;

const LINK_TYPES = "('reply', 'continuation')";
const RELATIVES_SQL = `
  SELECT 0 AS is_child, target_message_id AS id FROM message_relations
    WHERE source_message_id = ?1 AND relation_type IN ${LINK_TYPES}
  UNION ALL
  SELECT 0, point_message_id FROM message_flow_index WHERE message_id = ?1 AND flow_kind = 'reply'
  UNION ALL
  SELECT 1, id FROM (
    SELECT source_message_id AS id FROM message_relations
      WHERE target_message_id = ?1 AND relation_type IN ${LINK_TYPES}
    UNION
    SELECT message_id FROM message_flow_index WHERE point_message_id = ?1 AND flow_kind = 'reply'
    LIMIT ${MAX_PATCHED_CHILDREN + 1})`;

export type TimelineProjectionRepository = ReturnType<typeof createTimelineProjectionRepository>;

/** Every page runs oldest first and is full unless the conversation ends there. */
export function createTimelineProjectionRepository({ driver }: RepositoryContext) {
  async function pageRows(
    conversationId: string,
    cursor: MessageCursor | null,
    direction: PageDirection,
    limit: number,
  ) {
    const params = [conversationId, ...cursorParams(cursor, direction), limit];
    const rows = await driver.getAllAsync<TimelineItemRow>(PAGE_SQL[direction], params);
    return direction === "older" ? rows.reverse() : rows;
  }

  async function itemsOf(rows: readonly TimelineItemRow[]): Promise<TimelineItem[]> {
    return (await toTimelineItems(driver, rows)).filter((item) => item !== null);
  }

  const page = async (...args: Parameters<typeof pageRows>) => itemsOf(await pageRows(...args));

  const rowsById = (ids: readonly string[]) => driver.getAllAsync<TimelineItemRow>(BY_ID_SQL, [toList(ids)]);

  return {
    getLatestItems: (conversationId: string, limit: number) => page(conversationId, null, "older", limit),

    getItemsBefore: (conversationId: string, cursor: MessageCursor, limit: number) =>
      page(conversationId, cursor, "older", limit),

    getItemsAfter: (conversationId: string, cursor: MessageCursor, limit: number) =>
      page(conversationId, cursor, "newer", limit),

    /** The items around the one that carries the target; null when the target can't be shown there. */
    async getItemWindow(
      targetMessageId: string,
      radius = DEFAULT_WINDOW_RADIUS,
      options: { conversationId?: string } = {},
    ): Promise<ItemWindow | null> {
      const target = await readPlacement(driver, targetMessageId);
      if (!isLive(target) || (options.conversationId ?? target.conversationId) !== target.conversationId)
        return null;
      const anchorId = await resolveTimelineAnchor(driver, target, targetMessageId);
      const [anchor] = anchorId === null ? [] : await rowsById([anchorId]);
      if (anchor?.is_item_anchor !== 1) return null;
      const cursor = { createdAt: anchor.created_at_ms, id: anchor.id };
      const [older, newer] = await Promise.all([
        pageRows(anchor.conversation_id, cursor, "older", radius),
        pageRows(anchor.conversation_id, cursor, "newer", radius),
      ]);
      const items = await itemsOf([...older, anchor, ...newer]);
      return { items, targetIndex: older.length, targetMessageId, placement: target.placement };
    },

    /** Every item that a change to the message may have changed, so that a loaded timeline can patch itself. */
    async getItemsAffectedBy(messageId: string): Promise<AffectedItems> {
      const relatives = await driver.getAllAsync<{ is_child: number; id: string }>(RELATIVES_SQL, [
        messageId,
      ]);
      const parents = relatives.filter((row) => !row.is_child).map((row) => row.id);
      const children = relatives.filter((row) => row.is_child).map((row) => row.id);
      const placement = await readPlacement(driver, messageId);
      const anchorId = await resolveTimelineAnchor(driver, placement, messageId);
      const ids = [
        ...new Set([
          messageId,
          ...parents,
          ...children.slice(0, MAX_PATCHED_CHILDREN),
          anchorId ?? messageId,
        ]),
      ];
      const items = new Map((await itemsOf(await rowsById(ids))).map((item) => [item.key, item]));
      return {
        conversationId: placement.status === "found" ? placement.conversationId : null,
        updates: ids.map((id) => ({ messageId: id, item: items.get(id) ?? null })),
        reloadWindow: children.length > MAX_PATCHED_CHILDREN,
      };
    },
  };
}
