/*
 * Holds the columns, the joins and the conversion that together tell whether a message can be
 * shown and what prevents it. The columns use aliases that the source defines, so the two belong
 * in the same query.
 */
import { MESSAGE_JOINS } from "../records/messageSelect";
import type { FoundPlacement } from "./types";

/** Whether and where a message can be shown at all. */
export type Availability = Pick<
  FoundPlacement,
  "conversationId" | "deleted" | "conversationDeleted" | "conversationArchived" | "collapsedInto"
>;

/**
 * A merge in another mode still gives a merge_id, but its collapsed_into_id is NULL.
 */
export const AVAILABILITY_COLUMNS = `m.conversation_id, m.deleted_at_ms,
  c.deleted_at_ms AS conversation_deleted_at_ms, c.archived_at_ms AS conversation_archived_at_ms,
  merged_into.id AS merge_id,
  CASE WHEN merged_into.mode = 'collapse' THEN merged_into.destination_message_id END AS collapsed_into_id`;

/**
 * The left join keeps a message whose conversation has no row; both conversation flags are then
 * false.
 */
export const AVAILABILITY_SOURCE = `messages m ${MESSAGE_JOINS} LEFT JOIN conversations c ON c.id = m.conversation_id`;

export interface AvailabilityRow {
  conversation_id: string;
  deleted_at_ms: number | null;
  conversation_deleted_at_ms: number | null;
  conversation_archived_at_ms: number | null;
  merge_id: string | null;
  collapsed_into_id: string | null;
}

/**
 * Both ids are needed for collapsedInto, so a message in a merge that doesn't collapse gets null.
 */
export function toAvailability(row: AvailabilityRow): Availability {
  return {
    conversationId: row.conversation_id,
    deleted: row.deleted_at_ms !== null,
    conversationDeleted: row.conversation_deleted_at_ms !== null,
    conversationArchived: row.conversation_archived_at_ms !== null,
    collapsedInto:
      row.merge_id === null || row.collapsed_into_id === null
        ? null
        : { mergeId: row.merge_id, destinationMessageId: row.collapsed_into_id },
  };
}
