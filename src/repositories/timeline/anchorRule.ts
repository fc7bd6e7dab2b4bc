// Paging, the rows read by id and the placement all decide by these conditions; with a second copy,
// a message would vanish or show twice. They test `m` with `MESSAGE_JOINS`.
import { isCollapsedSource, liveSourcesSql, NOT_COLLAPSED } from "../records/messageSelect";

/** The message under the alias exists, is live and isn't hidden in a merge. */
export function isShownSql(alias: string): string {
  return `(${alias}.id IS NOT NULL AND ${alias}.deleted_at_ms IS NULL AND NOT ${isCollapsedSource(`${alias}.id`)})`;
}

/** FROM and WHERE over the shown messages, as `successor`, that continue the message. */
export function shownSuccessorsSql(messageId: string): string {
  return `${liveSourcesSql("successor", messageId, "continuation")} AND NOT ${isCollapsedSource("successor.id")}`;
}

/** It hangs under the message that it answers. */
export const IS_ABSORBED_REPLY_SQL = `(continuation_link.id IS NULL AND ${isShownSql("reply_target")})`;

/** It shows inside a later step of its chain. */
export const IS_INTERIOR_STEP_SQL = `EXISTS (SELECT 1 ${shownSuccessorsSql("m.id")})`;

/** It has an item of its own, provided that it is live. */
export const IS_ITEM_ANCHOR_SQL = `(${NOT_COLLAPSED} AND NOT ${IS_ABSORBED_REPLY_SQL} AND NOT ${IS_INTERIOR_STEP_SQL})`;
