/*
 * Takes conversations out of the trash, or erases for good those that are chosen or whose
 * retention has passed. Both ways of erasing go through purge, which runs inside the transaction
 * that its caller has opened and emits through that transaction's context. The attachments that
 * this frees come back as collected rows, and deleting their files is left to the caller. The
 * expired ones go batch by batch until a batch comes up short.
 */
import { countAsExpired, indexConversationsSearchDocuments, Transactor } from "@/database";
import { CONVERSATION_SELECTION_MAX, DAY_MS, TRASH_RETENTION_DAYS } from "@/domain";
import { giveWay } from "@/platform/timers";
import { type RepositoryContext, withTransaction } from "../context";
import { announceToQuoting } from "../conversations/eventLog";
import { readConversationStates, selectedConversations, splitByTrash } from "../selection/conversationStates";
import type { ConversationIdsInput } from "../selection/records";
import { LIST, toList } from "../sqlList";
import { eraseConversations, readDeletedBefore, THEIR_MESSAGES } from "./erase";
import { freeingTransaction } from "./freeingTransaction";
import type { PurgeInput, TrashPurgeResult, TrashRestoreResult } from "./records";

/** Takes conversations out of the trash, with their pin, archive state and last activity as they were. */
export function createRestoreConversations(ctx: RepositoryContext) {
  return async ({ conversationIds }: ConversationIdsInput): Promise<TrashRestoreResult> => {
    const selected = selectedConversations(conversationIds);
    return withTransaction(ctx, async ({ driver, clock, emit }) => {
      const { live, trashed } = await splitByTrash(driver, selected);
      if (trashed.length > 0) {
        // Only the deletion mark and the update time change, so whatever else the row held before
        // it was trashed holds again.
        await driver.runAsync(
          `UPDATE conversations SET deleted_at_ms = NULL, updated_at_ms = ?2 WHERE id IN ${LIST}`,
          [toList(trashed), clock.now()],
        );
        // Runs in the same transaction as the update, so a conversation can't come back without
        // its search documents.
        await indexConversationsSearchDocuments(driver, trashed);
      }
      for (const conversationId of trashed) emit({ type: "conversation.restored", conversationId });
      return { restoredConversationIds: trashed, notInTrashConversationIds: live };
    });
  };
}

async function purge(
  ctx: RepositoryContext,
  purgedConversationIds: string[],
  inUseElsewhere: readonly string[] | undefined,
) {
  // Has to come before the erasure: THEIR_MESSAGES is a subquery on the messages table, which
  // would find nothing once the rows are gone.
  await announceToQuoting(ctx, purgedConversationIds, THEIR_MESSAGES);
  const releasedAssets = await eraseConversations(ctx, purgedConversationIds, inUseElsewhere);
  for (const conversationId of purgedConversationIds)
    ctx.emit({ type: "conversation.purged", conversationId });
  return { purgedConversationIds, releasedAssets };
}

/** Erases those of the conversations that are in the trash; any other id is skipped. */
export function createPurgeConversations(ctx: RepositoryContext) {
  return async ({ conversationIds, inUseElsewhere }: PurgeInput): Promise<TrashPurgeResult> => {
    const selected = selectedConversations(conversationIds);
    return freeingTransaction(ctx, async (ctx) => {
      // The states are read inside the transaction, so a conversation that was restored just
      // before is skipped and not erased.
      const states = await readConversationStates(ctx.driver, selected);
      const inTrash = (id: string) => states.get(id)?.deleted;
      // An id without a state gives undefined here, so an unknown id is skipped just like a live
      // one.
      const skippedConversationIds = selected.filter((id) => !inTrash(id));
      return { ...(await purge(ctx, selected.filter(inTrash), inUseElsewhere)), skippedConversationIds };
    });
  };
}

async function purgeBatchBefore(
  ctx: RepositoryContext,
  cutoff: number,
  inUseElsewhere: readonly string[] | undefined,
) {
  const expired = await readDeletedBefore(ctx.driver, cutoff);
  return countAsExpired(ctx.driver, () => purge(ctx, expired, inUseElsewhere));
}

/** Erases what has been in the trash for longer than the retention, in one transaction for each batch. */
export function createPurgeExpiredConversations(ctx: RepositoryContext, unindexTrash: () => Promise<void>) {
  return async (
    now = ctx.clock.now(),
    retentionDays = TRASH_RETENTION_DAYS,
    inUseElsewhere?: readonly string[],
  ): Promise<TrashPurgeResult> => {
    // The comparison with the cutoff is strict. What was deleted at time t is still kept at
    // exactly t plus 30 days and goes one millisecond later.
    const cutoff = now - retentionDays * DAY_MS;
    const total: TrashPurgeResult = {
      purgedConversationIds: [],
      skippedConversationIds: [],
      releasedAssets: [],
    };
    while (true) {
      // Outside a caller's transaction each batch commits by itself, so a later failure leaves the
      // earlier batches erased. Erased rows no longer match, so the next read moves on to the
      // following ones.
      const batch = await freeingTransaction(ctx, (ctx) => purgeBatchBefore(ctx, cutoff, inUseElsewhere));
      total.purgedConversationIds.push(...batch.purgedConversationIds);
      total.releasedAssets = total.releasedAssets.concat(batch.releasedAssets);
      // A batch below the maximum means that nothing expired is left. With a maximum of 200, 450
      // conversations take three rounds, and 400 take three as well, the last of them empty.
      if (batch.purgedConversationIds.length < CONVERSATION_SELECTION_MAX) break;
      // Inside a caller's transaction, waiting reads would see rows that may yet be rolled back.
      if (ctx.tx instanceof Transactor) await giveWay();
    }
    // Also runs when nothing had expired.
    await unindexTrash();
    return total;
  };
}
