import type { SqlDriver } from "@/database";
import { decorateMessages, queryMessages } from "../messages/extras";
import { clamp, cursorOf, cursorParams } from "../paging";
import { IN_LIVE_CONVERSATION, MESSAGE_WITH_RELATION_SELECT } from "../records/messageSelect";
import { type MessageWithRelationRow, toMessageWithRelation } from "../records/messageWithRelation";
import type { MessageCursor, MessageWithRelation } from "../records/types";
import type { RelationPageOptions } from "./types";

const DEFAULT_PAGE_SIZE = 50;
const MAX_PAGE_SIZE = 200;

const REACHABLE_SQL = `${MESSAGE_WITH_RELATION_SELECT} WHERE m.id = ? AND ${IN_LIVE_CONVERSATION}`;

/** The message, deleted or not; null when it has no row or its conversation is in the trash. */
export async function readReachable(
  driver: SqlDriver,
  messageId: string,
): Promise<MessageWithRelation | null> {
  const [message] = await queryMessages(driver, REACHABLE_SQL, [messageId]);
  return message ?? null;
}

/** One page, oldest first, of a query that binds a message id and ends with `keysetSql("newer")`. */
export async function readRelatedPage(
  driver: SqlDriver,
  sql: string,
  messageId: string,
  options: RelationPageOptions,
): Promise<{ messages: MessageWithRelation[]; nextCursor: MessageCursor | null }> {
  const limit = clamp(options.limit ?? DEFAULT_PAGE_SIZE, 1, MAX_PAGE_SIZE);
  const params = [messageId, ...cursorParams(options.after, "newer"), limit + 1];
  const rows = await driver.getAllAsync<MessageWithRelationRow>(sql, params);
  const messages = await decorateMessages(driver, rows.slice(0, limit).map(toMessageWithRelation));
  const last = messages.at(-1);
  return { messages, nextCursor: last && rows.length > limit ? cursorOf(last) : null };
}
