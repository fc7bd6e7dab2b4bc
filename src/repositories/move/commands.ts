import type { SqlDriver } from "@/database";
import {
  MAX_MOVE_GROUP,
  MessageNotFoundError,
  MoveDestinationUnavailableError,
  MoveGroupTooLargeError,
  MoveSourceUnavailableError,
  SelectionInvalidError,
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
  MovedMessages,
  MoveEligibility,
  MoveIneligibleReason,
  MoveInput,
  MoveMessagesInput,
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
async function movableGroup(driver: SqlDriver, messageId: string, to: string) {
  const message = await readLiveMessage(driver, messageId);
  if (!message) throw new MessageNotFoundError(messageId);
  if (message.archived) throw new MoveSourceUnavailableError(messageId, "archived");
  if (message.conversationId === to) throw new MoveDestinationUnavailableError(to, "same_conversation");
  await assertDestination(driver, to);
  const { ids, live } = await readGroup(driver, [messageId]);
  if (live > MAX_MOVE_GROUP) throw new MoveGroupTooLargeError(messageId, live, MAX_MOVE_GROUP);
  await assertNoneUnderEdit(driver, ids);
  const messages = await driver.getAllAsync<MessageTimes>(
    `SELECT id AS messageId, created_at_ms AS createdAt, updated_at_ms AS updatedAt
     FROM messages WHERE id IN ${LIST} ORDER BY created_at_ms, id`,
    [toList(ids)],
  );
  return { from: message.conversationId, live, messages };
}

type MovableGroup = Awaited<ReturnType<typeof movableGroup>>;

/** The groups of these messages, each once, up to the first that is refused. Only if there is none, it throws. */
async function movableGroups(driver: SqlDriver, messageIds: readonly string[], to: string) {
  const groups: MovableGroup[] = [];
  const found = new Set<string>();
  for (const messageId of messageIds) {
    if (found.has(messageId)) continue;
    try {
      const group = await movableGroup(driver, messageId, to);
      groups.push(group);
      for (const message of group.messages) found.add(message.messageId);
    } catch (error) {
      if (groups.length === 0) throw error;
      break;
    }
  }
  return groups;
}

/** Consecutive new times that put the groups, each in its order, at the end of the destination. */
async function arrivalTimes(ctx: RepositoryContext, groups: readonly MovableGroup[], to: string) {
  const latest = latestCredibleTime(ctx);
  let time = await timeAtEnd(ctx, to);
  return groups.flatMap(({ messages }) => {
    const last = messages.findLast(({ createdAt }) => createdAt <= latest);
    time = Math.max(time, last ? last.createdAt + 1 : 0);
    return messages.map(({ messageId }) => ({ messageId, createdAt: time, updatedAt: time++ }));
  });
}

/** Nothing is written before every group has been checked. */
async function moveGroups(
  ctx: RepositoryContext,
  messageIds: readonly string[],
  to: string,
): Promise<MovedMessages> {
  const { driver } = ctx;
  const groups = await movableGroups(driver, messageIds, to);
  const [first] = groups;
  if (!first) throw new SelectionInvalidError("empty");
  const { from } = first;
  // An Undo takes them all back to one.
  if (groups.some((group) => group.from !== from)) throw new SelectionInvalidError("invalid_selection");
  const destination = await driver.getFirstAsync<{ lastActivityAt: number }>(
    "SELECT last_activity_at_ms AS lastActivityAt FROM conversations WHERE id = ?",
    [to],
  );
  const arrivals = await arrivalTimes(ctx, groups, to);
  await relocate(ctx, arrivals, from, to);
  const last = arrivals.at(-1)?.createdAt ?? 0;
  await driver.runAsync("UPDATE conversations SET updated_at_ms = ? WHERE id = ?", [last, from]);
  await noteActivity(ctx, to, last);
  return {
    movedMessageIds: arrivals.map(({ messageId }) => messageId),
    liveCount: groups.reduce((sum, { live }) => sum + live, 0),
    origin: {
      fromConversationId: from,
      toConversationId: to,
      messages: groups.flatMap(({ messages }) => messages),
      lastActivityAt: destination?.lastActivityAt ?? 0,
    },
  };
}

/** Moves a message with its whole connected group to the end of another conversation. */
export function createMoveMessage(ctx: RepositoryContext, messages: Shared<MessageRepository>) {
  return ({ messageId, destinationConversationId }: MoveInput): Promise<MoveResult> =>
    withTransaction(ctx, async (ctx) => {
      const moved = await moveGroups(ctx, [messageId], destinationConversationId);
      return { ...moved, message: await readRequired(messages.within(ctx), messageId) };
    });
}

/**
 * The same for several messages of one conversation, each group after the one before. It stops before the first that is
 * refused, and throws only if nothing has moved: asked again for the rest, it says why.
 */
export function createMoveMessages(ctx: RepositoryContext) {
  return ({ messageIds, destinationConversationId }: MoveMessagesInput): Promise<MovedMessages> =>
    withTransaction(ctx, (ctx) => moveGroups(ctx, messageIds, destinationConversationId));
}
