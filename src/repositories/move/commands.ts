import type { SqlDriver } from "@/database";
import {
  MAX_MOVE_GROUP,
  MessageNotFoundError,
  MoveDestinationUnavailableError,
  MoveGroupTooLargeError,
  MoveSourceUnavailableError,
} from "@/domain";
import { type RepositoryContext, type Shared, withTransaction } from "../context";
import { readLiveMessage } from "../messages/liveMessage";
import { type MessageRepository, readRequired } from "../messages/messageRepository";
import { latestCredibleTime, noteActivity, timeAtEnd } from "../messages/timeAtEnd";
import { LIST, toList } from "../sqlList";
import { assertDestination, assertNoneUnderEdit } from "./checks";
import { editingMember, readGroup } from "./group";
import type {
  MessageTimes,
  MoveEligibility,
  MoveIneligibleReason,
  MoveInput,
  MoveOrigin,
  MoveResult,
} from "./records";
import { relocate } from "./relocate";

/** Lets the interface explain a refusal before a destination is picked. */
export function createGetMoveEligibility({ driver }: RepositoryContext) {
  return async (messageId: string): Promise<MoveEligibility> => {
    const refused = (reason: MoveIneligibleReason, groupSize = 1) =>
      ({ eligible: false, messageId, reason, groupSize }) as const;
    const message = await readLiveMessage(driver, messageId);
    if (!message) return refused("not_found");
    if (message.archived) return refused("source_archived");
    const { ids, live } = await readGroup(driver, [messageId]);
    if (live > MAX_MOVE_GROUP) return refused("group_too_large", live);
    if (await editingMember(driver, ids)) return refused("edit_in_progress");
    return { eligible: true, messageId, conversationId: message.conversationId, groupSize: live };
  };
}

/** Runs every check of a move and answers where the group stands and who belongs to it. */
async function movableGroup(driver: SqlDriver, { messageId, destinationConversationId: to }: MoveInput) {
  const message = await readLiveMessage(driver, messageId);
  if (!message) throw new MessageNotFoundError(messageId);
  if (message.archived) throw new MoveSourceUnavailableError(messageId, "archived");
  if (message.conversationId === to) throw new MoveDestinationUnavailableError(to, "same_conversation");
  await assertDestination(driver, to);
  const group = await readGroup(driver, [messageId]);
  if (group.live > MAX_MOVE_GROUP) throw new MoveGroupTooLargeError(messageId, group.live, MAX_MOVE_GROUP);
  await assertNoneUnderEdit(driver, group.ids);
  return { from: message.conversationId, group };
}

async function readOrigin(
  driver: SqlDriver,
  group: readonly string[],
  fromConversationId: string,
  toConversationId: string,
): Promise<MoveOrigin> {
  const messages = await driver.getAllAsync<MessageTimes>(
    `SELECT id AS messageId, created_at_ms AS createdAt, updated_at_ms AS updatedAt
     FROM messages WHERE id IN ${LIST} ORDER BY created_at_ms, id`,
    [toList(group)],
  );
  const destination = await driver.getFirstAsync<{ lastActivityAt: number }>(
    "SELECT last_activity_at_ms AS lastActivityAt FROM conversations WHERE id = ?",
    [toConversationId],
  );
  return { fromConversationId, toConversationId, messages, lastActivityAt: destination?.lastActivityAt ?? 0 };
}

/** Consecutive new times that put the group, in its order, at the end of the destination. */
async function arrivalTimes(ctx: RepositoryContext, origin: MoveOrigin) {
  const latest = latestCredibleTime(ctx);
  const after = (origin.messages.findLast(({ createdAt }) => createdAt <= latest)?.createdAt ?? -1) + 1;
  const base = Math.max(await timeAtEnd(ctx, origin.toConversationId), after);
  return origin.messages.map(({ messageId }, index) => ({
    messageId,
    createdAt: base + index,
    updatedAt: base + index,
  }));
}

/** Moves a message with its whole connected group to the end of another conversation. */
export function createMoveMessage(ctx: RepositoryContext, messages: Shared<MessageRepository>) {
  return (input: MoveInput): Promise<MoveResult> =>
    withTransaction(ctx, async (ctx) => {
      const { driver } = ctx;
      const to = input.destinationConversationId;
      const { from, group } = await movableGroup(driver, input);
      const origin = await readOrigin(driver, group.ids, from, to);
      const arrivals = await arrivalTimes(ctx, origin);
      await relocate(ctx, arrivals, from, to);
      const last = arrivals.at(-1)?.createdAt ?? 0;
      await driver.runAsync("UPDATE conversations SET updated_at_ms = ? WHERE id = ?", [last, from]);
      await noteActivity(ctx, to, last);
      const message = await readRequired(messages.within(ctx), input.messageId);
      const movedMessageIds = arrivals.map(({ messageId }) => messageId);
      return { message, movedMessageIds, liveCount: group.live, origin };
    });
}
