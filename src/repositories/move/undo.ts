import type { SqlDriver } from "@/database";
import { MessageNotFoundError, MoveSourceUnavailableError } from "@/domain";
import { type RepositoryContext, withTransaction } from "../context";
import { latestCredibleTime } from "../messages/timeAtEnd";
import { readConversationState } from "../selection/conversationStates";
import { LIST, toList } from "../sqlList";
import { assertDestination, assertNoneUnderEdit } from "./checks";
import { readGroup } from "./group";
import type { MessageTimes, MoveOrigin } from "./records";
import { relocate } from "./relocate";

/** The moved messages that still stand where the move put them. */
async function movedMessages(driver: SqlDriver, origin: MoveOrigin): Promise<string[]> {
  const ids = origin.messages.map(({ messageId }) => messageId);
  const { toConversationId: there } = origin;
  const state = await readConversationState(driver, there);
  const rows = await driver.getAllAsync<{ id: string }>(
    `SELECT id FROM messages WHERE id IN ${LIST} AND conversation_id = ?2`,
    [toList(ids), there],
  );
  const [first] = rows;
  if (!first || !state || state.deleted) throw new MessageNotFoundError(ids[0] ?? "");
  if (state.archived) throw new MoveSourceUnavailableError(first.id, "archived");
  return rows.map(({ id }) => id);
}

/** The times from before the move. What has joined the group since keeps its own, and so does a later change. */
async function earlierTimes(driver: SqlDriver, group: string[], origin: MoveOrigin): Promise<MessageTimes[]> {
  const before = new Map(origin.messages.map((times) => [times.messageId, times]));
  const present = await driver.getAllAsync<MessageTimes>(
    `SELECT id AS messageId, created_at_ms AS createdAt, updated_at_ms AS updatedAt FROM messages
     WHERE id IN ${LIST}`,
    [toList(group)],
  );
  return present.map((now) => {
    const times = before.get(now.messageId) ?? now;
    return now.updatedAt === now.createdAt ? times : { ...times, updatedAt: now.updatedAt };
  });
}

/** Puts moved messages back to where and when they stood, with all that has been linked to them since. */
export function createUndoMove(ctx: RepositoryContext) {
  return (origin: MoveOrigin): Promise<void> =>
    withTransaction(ctx, async (ctx) => {
      const { driver } = ctx;
      const { fromConversationId: home, toConversationId: there } = origin;
      const moved = await movedMessages(driver, origin);
      await assertDestination(driver, home);
      const { ids: group } = await readGroup(driver, moved, Number.POSITIVE_INFINITY);
      await assertNoneUnderEdit(driver, group);

      await relocate(ctx, await earlierTimes(driver, group, origin), there, home);
      // A message that was written there meanwhile counts as activity; the moved ones no longer do.
      await driver.runAsync(
        `UPDATE conversations SET updated_at_ms = ?4, last_activity_at_ms = max(
           CASE id WHEN ?2 THEN ?3 ELSE last_activity_at_ms END,
           coalesce((SELECT max(created_at_ms) FROM messages
             WHERE conversation_id = conversations.id AND created_at_ms <= ?5), 0))
         WHERE id IN (?1, ?2)`,
        [home, there, origin.lastActivityAt, ctx.clock.now(), latestCredibleTime(ctx)],
      );
    });
}
