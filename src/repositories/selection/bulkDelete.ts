/*
 * Carries out the two bulk deletions: of messages within one conversation, and of whole
 * conversations. Both check the size of the distinct selection before a transaction is opened,
 * then read the current rows inside it, so that the state that was judged is the state that gets
 * changed. A selection that doesn't pass is thrown as SelectionInvalidError ahead of the first
 * write. Entries that were deleted earlier aren't written again but come back in a list of their
 * own.
 */
import { removeSearchDocuments } from "@/database";
import { DAY_MS, MESSAGE_SELECTION_MAX, SelectionInvalidError } from "@/domain";
import type { RepositoryContext } from "../context";
import { announceToQuoting } from "../conversations/eventLog";
import { latestCredibleTime } from "../messages/timeAtEnd";
import { LIST, toList } from "../sqlList";
import { freeingTransaction } from "../trash/freeingTransaction";
import { selectedConversations, splitByTrash } from "./conversationStates";
import { evaluateDelete, readMessageSelection } from "./messageSelection";
import type {
  ConversationIdsInput,
  DeleteConversationsResult,
  DeleteMessagesInput,
  DeleteMessagesResult,
} from "./records";

async function softDeleteMessages(
  ctx: RepositoryContext,
  conversationId: string,
  messageIds: string[],
): Promise<DeleteMessagesResult["deactivatedMerges"]> {
  // Reached when the whole selection was deleted before: no statement runs and no event goes out.
  if (messageIds.length === 0) return [];
  const { driver, clock, emit } = ctx;
  const list = toList(messageIds);
  const merges = await driver.getAllAsync<{ id: string; destination_message_id: string }>(
    `SELECT id, destination_message_id FROM message_merges WHERE destination_message_id IN ${LIST}`,
    [list],
  );
  await driver.runAsync(`DELETE FROM edit_sessions WHERE message_id IN ${LIST}`, [list]);
  // Both columns take the same bound ?2, so the two times can't differ, and all messages of one
  // call share them.
  await driver.runAsync(`UPDATE messages SET deleted_at_ms = ?2, updated_at_ms = ?2 WHERE id IN ${LIST}`, [
    list,
    clock.now(),
  ]);
  await removeSearchDocuments(driver, "message_text", messageIds);

  const mergeInto = new Map(merges.map((merge) => [merge.destination_message_id, merge.id]));
  const deactivated: DeleteMessagesResult["deactivatedMerges"] = [];
  // The ids arrive in time order from evaluateDelete, and both the events and the result keep it.
  // A message's own deletion is announced before the merge that it was the destination of.
  for (const messageId of messageIds) {
    emit({ type: "message.deleted", conversationId, messageId });
    const mergeId = mergeInto.get(messageId);
    if (mergeId === undefined) continue;
    emit({ type: "merge.deactivated", conversationId, mergeId, destinationMessageId: messageId });
    deactivated.push({ mergeId, destinationMessageId: messageId });
  }
  await announceToQuoting(ctx, messageIds);
  return deactivated;
}

/** Soft-deletes a selection of one conversation's messages; those already deleted are only reported. */
export function createDeleteMessages(ctx: RepositoryContext) {
  return async ({ conversationId, messageIds }: DeleteMessagesInput): Promise<DeleteMessagesResult> => {
    // Repeats don't count towards the limit. Checking here spares an oversized selection the
    // transaction and the read.
    if (new Set(messageIds).size > MESSAGE_SELECTION_MAX) throw new SelectionInvalidError("too_many");
    // The inner ctx hides the outer one on purpose of scope: reads, writes and events below go
    // through the context that the transaction hands in.
    return freeingTransaction(ctx, async (ctx) => {
      const selection = await readMessageSelection(ctx.driver, conversationId, messageIds);
      const deletion = evaluateDelete(selection, conversationId);
      if (!deletion.ok) throw new SelectionInvalidError(deletion.reason, deletion.messageId);
      return {
        conversationId,
        deletedMessageIds: deletion.live,
        alreadyDeletedMessageIds: deletion.alreadyDeleted,
        deactivatedMerges: await softDeleteMessages(ctx, conversationId, deletion.live),
      };
    });
  };
}

/**
 * Moves conversations to the trash; their messages stay as they are. This is the way out of a full disk, so the first
 * transaction only marks them.
 */
export function createDeleteConversations(ctx: RepositoryContext, unindexTrash: () => Promise<void>) {
  return async ({ conversationIds }: ConversationIdsInput): Promise<DeleteConversationsResult> => {
    const selected = selectedConversations(conversationIds);
    const result = await freeingTransaction(ctx, async ({ driver, clock, emit }) => {
      const { live, trashed } = await splitByTrash(driver, selected);
      // With the clock at 1000 and the newest credible activity of any conversation at 5000,
      // deleted_at_ms becomes 5000 and updated_at_ms 1000. The ifnull matters when no activity
      // lies within the bound: SQLite's two-argument max gives NULL if either value is NULL, and a
      // NULL deleted_at_ms would mean not in the trash.
      if (live.length > 0) {
        // By a clock that was set back, the days in the trash would be over at once, so they begin with the newest note.
        // One that stands more than a year ahead was itself written by a wrong clock.
        await driver.runAsync(
          `UPDATE conversations SET updated_at_ms = ?2,
             deleted_at_ms = (SELECT max(?2, ifnull(max(last_activity_at_ms), 0)) FROM conversations
                              WHERE last_activity_at_ms <= ?3)
           WHERE id IN ${LIST}`,
          [toList(live), clock.now(), latestCredibleTime({ clock }, 365 * DAY_MS)],
        );
      }
      for (const conversationId of live) emit({ type: "conversation.deleted", conversationId });
      return { deletedConversationIds: live, alreadyDeletedConversationIds: trashed };
    });
    // Awaited only after the marking transaction has finished, so its work is no part of that
    // transaction. It also runs when nothing was live.
    await unindexTrash();
    return result;
  };
}
