import { reassignSearchDocumentConversation, type SqlDriver } from "@/database";
import {
  MAX_MOVE_GROUP,
  MessageNotFoundError,
  MoveDestinationUnavailableError,
  MoveEditInProgressError,
  MoveGroupTooLargeError,
  MoveSourceUnavailableError,
} from "@/domain";
import { type RepositoryContext, type Shared, withTransaction } from "../context";
import { readLiveMessage } from "../messages/liveMessage";
import { type MessageRepository, readRequired } from "../messages/messageRepository";
import { readConversationState } from "../selection/conversationStates";
import { LIST, toList } from "../sqlList";
import { editingMember, hasLinkOutside, readGroup } from "./group";
import type { MoveEligibility, MoveIneligibleReason, MoveInput, MoveResult } from "./records";

/** Lets the interface explain a refusal before a destination is picked. */
export function createGetMoveEligibility({ driver }: RepositoryContext) {
  return async (messageId: string): Promise<MoveEligibility> => {
    const refused = (reason: MoveIneligibleReason, groupSize = 1) =>
      ({ eligible: false, messageId, reason, groupSize }) as const;
    const message = await readLiveMessage(driver, messageId);
    if (!message) return refused("not_found");
    if (message.archived) return refused("source_archived");
    const group = await readGroup(driver, messageId);
    if (group.length > MAX_MOVE_GROUP) return refused("group_too_large", group.length);
    if (await editingMember(driver, group)) return refused("edit_in_progress");
    return { eligible: true, messageId, conversationId: message.conversationId, groupSize: group.length };
  };
}

/** Runs every check of a move and answers where the group stands and who belongs to it. */
async function movableGroup(driver: SqlDriver, { messageId, destinationConversationId: to }: MoveInput) {
  const message = await readLiveMessage(driver, messageId);
  if (!message) throw new MessageNotFoundError(messageId);
  if (message.archived) throw new MoveSourceUnavailableError(messageId, "archived");
  if (message.conversationId === to) throw new MoveDestinationUnavailableError(to, "same_conversation");
  const destination = await readConversationState(driver, to);
  if (!destination) throw new MoveDestinationUnavailableError(to, "not_found");
  if (destination.deleted) throw new MoveDestinationUnavailableError(to, "deleted");
  if (destination.archived) throw new MoveDestinationUnavailableError(to, "archived");
  const group = await readGroup(driver, messageId);
  if (group.length > MAX_MOVE_GROUP)
    throw new MoveGroupTooLargeError(messageId, group.length, MAX_MOVE_GROUP);
  const editing = await editingMember(driver, group);
  if (editing) throw new MoveEditInProgressError(editing);
  return { from: message.conversationId, group };
}

/** The group in time order, with consecutive new times that put it at the end of the destination. */
async function arrivalTimes({ driver, clock }: RepositoryContext, group: string[], to: string) {
  const members = await driver.getAllAsync<{ id: string; created_at_ms: number }>(
    `SELECT id, created_at_ms FROM messages WHERE id IN ${LIST} ORDER BY created_at_ms, id`,
    [toList(group)],
  );
  const latestThere = await driver.getFirstAsync<{ created_at_ms: number }>(
    `SELECT created_at_ms FROM messages WHERE conversation_id = ? AND deleted_at_ms IS NULL
     ORDER BY created_at_ms DESC LIMIT 1`,
    [to],
  );
  const after = (row?: { created_at_ms: number } | null) => (row?.created_at_ms ?? -1) + 1;
  const base = Math.max(clock.now(), after(members.at(-1)), after(latestThere));
  return {
    arrivals: members.map(({ id }, index) => ({ id, at: base + index })),
    last: base + members.length - 1,
  };
}

async function relocate(driver: SqlDriver, arrivals: { id: string; at: number }[], from: string, to: string) {
  const group = arrivals.map(({ id }) => id);
  const list = toList(group);
  // Messages in the scope pass the triggers that keep links inside one conversation.
  await driver.runAsync("INSERT INTO connected_move_scope (message_id) SELECT value FROM json_each(?)", [
    list,
  ]);
  for (const { id, at } of arrivals) {
    await driver.runAsync(
      "UPDATE messages SET conversation_id = ?1, created_at_ms = ?2, updated_at_ms = ?2 WHERE id = ?3",
      [to, at, id],
    );
    await driver.runAsync("UPDATE message_flow_index SET created_at_ms = ? WHERE message_id = ?", [at, id]);
    await reassignSearchDocumentConversation(driver, {
      entityType: "message_text",
      entityId: id,
      conversationId: to,
      updatedAt: at,
    });
  }
  await driver.runAsync(`DELETE FROM connected_move_scope WHERE message_id IN ${LIST}`, [list]);
  if (await hasLinkOutside(driver, group, to))
    throw new Error("connected move left a link across conversations");

  // An unsent reply left behind would be out of reach, and erased with the old conversation.
  await driver.runAsync(
    `UPDATE OR REPLACE focus_drafts SET conversation_id = ?2
     WHERE conversation_id = ?3 AND origin_message_id IN ${LIST}`,
    [list, to, from],
  );
}

/** Moves a message with its whole connected group to the end of another conversation. */
export function createMoveMessage(ctx: RepositoryContext, messages: Shared<MessageRepository>) {
  return (input: MoveInput): Promise<MoveResult> =>
    withTransaction(ctx, async (ctx) => {
      const { driver } = ctx;
      const to = input.destinationConversationId;
      const { from, group } = await movableGroup(driver, input);
      const { arrivals, last } = await arrivalTimes(ctx, group, to);
      await relocate(driver, arrivals, from, to);
      await driver.runAsync("UPDATE conversations SET updated_at_ms = ? WHERE id = ?", [last, from]);
      await driver.runAsync(
        `UPDATE conversations SET last_activity_at_ms = max(last_activity_at_ms, ?1), updated_at_ms = ?1
         WHERE id = ?2`,
        [last, to],
      );

      const route = { fromConversationId: from, toConversationId: to };
      const movedMessageIds = arrivals.map(({ id }) => id);
      for (const messageId of movedMessageIds) {
        ctx.emit({ type: "message.moved", conversationId: to, messageId, ...route });
      }
      const message = await readRequired(messages.within(ctx), input.messageId);
      return { message, ...route, movedMessageIds };
    });
}
