/*
 * Turns message rows into timeline items. The select adds to each message its latest live reply
 * and a flag that says whether it has an item of its own, and the mapper gives null for a row
 * without the flag. Chain summaries are read before the mapping, which looks them up by message
 * id, and message extras are put in afterwards.
 */
import type { SqlDriver } from "@/database";
import { loadMessageExtras, withExtras } from "../messages/extras";
import { cursorOf } from "../paging";
import { excerptSql, liveSourcesSql, messageWithRelationSelect } from "../records/messageSelect";
import { type MessageWithRelationRow, toMessageWithRelation } from "../records/messageWithRelation";
import type { MessageWithRelation } from "../records/types";
import { IS_ITEM_ANCHOR_SQL } from "./anchorRule";
import { readContinueSummaries } from "./continueSummaries";
import type { ContinueSummary, ReplyClusterSummary, TimelineItem, TimelineItemKind } from "./types";

export interface TimelineItemRow extends MessageWithRelationRow {
  latest_reply_id: string | null;
  latest_reply_author_id: string | null;
  latest_reply_created_at_ms: number | null;
  latest_reply_edited_at_ms: number | null;
  latest_reply_excerpt: string | null;
  /**
   * 1 when the message has an item of its own. With `anchorsOnly` it is a constant 1, so the
   * query's WHERE must then apply the anchor rule and leave out deleted messages.
   */
  is_item_anchor: number;
}

/** The message select with the latest reply. `anchorsOnly` is for a query that filters by the anchor rule itself. */
export function timelineItemSelect(anchorsOnly = false): string {
  // The reply is joined by the rowid from a one-row subquery, so a message with many replies still
  // gives one row. Replies of the same time are ordered by id, which keeps the choice stable.
  return messageWithRelationSelect(
    `latest_reply.id AS latest_reply_id,
     latest_reply.author_id AS latest_reply_author_id,
     latest_reply.created_at_ms AS latest_reply_created_at_ms,
     latest_reply.edited_at_ms AS latest_reply_edited_at_ms,
     ${excerptSql("latest_reply")} AS latest_reply_excerpt,
     ${anchorsOnly ? "1" : `(m.deleted_at_ms IS NULL AND ${IS_ITEM_ANCHOR_SQL})`} AS is_item_anchor, `,
    "messages m",
    `LEFT JOIN messages latest_reply ON latest_reply.rowid = (
       SELECT answer.rowid ${liveSourcesSql("answer", "m.id", "reply")}
       ORDER BY answer.created_at_ms DESC, answer.id DESC LIMIT 1)`,
  );
}

/**
 * The first match wins: a message that continues another is a continue-card even if it has
 * replies, which then show in `replyCluster` alone.
 */
function kindOf(message: MessageWithRelation): TimelineItemKind {
  if (message.continuation) return "continue-card";
  if (message.merge) return "merge-destination";
  return message.directReplyCount > 0 ? "reply-cluster" : "thought";
}

/**
 * Covers direct replies: with B and D under A, and C under B, the count for A is 2. Both counts
 * hold the same number.
 */
function toReplyCluster(row: TimelineItemRow): ReplyClusterSummary | null {
  if (row.latest_reply_id === null) return null;
  return {
    replyCount: row.direct_reply_count,
    directReplyCount: row.direct_reply_count,
    latestReply: {
      messageId: row.latest_reply_id,
      parentMessageId: row.id,
      authorId: row.latest_reply_author_id ?? "",
      createdAt: row.latest_reply_created_at_ms ?? 0,
      editedAt: row.latest_reply_edited_at_ms,
      excerpt: row.latest_reply_excerpt,
    },
  };
}

/** Null for a row whose message has no item of its own. */
export function toTimelineItem(
  row: TimelineItemRow,
  summaries: ReadonlyMap<string, ContinueSummary>,
): TimelineItem | null {
  if (row.is_item_anchor !== 1) return null;
  const message = toMessageWithRelation(row);
  const kind = kindOf(message);
  return {
    kind,
    key: message.id,
    message,
    cursor: cursorOf(message),
    replyCluster: toReplyCluster(row),
    continuation: kind === "continue-card" ? (summaries.get(message.id) ?? null) : null,
    mergeSelectable: !message.mergedInto,
    mergeIneligibleReason: message.mergedInto ? "already_merged" : null,
  };
}

/** An item or null for each row, in the rows' order, with a few more statements for all of them. */
export async function toTimelineItems(
  driver: SqlDriver,
  rows: readonly TimelineItemRow[],
): Promise<(TimelineItem | null)[]> {
  // Rows without an item need no summary. The Set keeps the ids unique, because a repeated seed
  // would be walked twice and its available steps counted twice.
  const cards = rows.filter((row) => row.is_item_anchor === 1 && row.continuation_target_id !== null);
  const summaries = await readContinueSummaries(driver, [...new Set(cards.map((row) => row.id))]);
  const items = rows.map((row) => toTimelineItem(row, summaries));
  const anchors = items.filter((item) => item !== null);
  const extras = await loadMessageExtras(
    driver,
    anchors.map((item) => item.message),
  );
  // `anchors` holds the same objects as `items`, so this also updates the array that is returned.
  for (const item of anchors) item.message = withExtras(item.message, extras);
  return items;
}
