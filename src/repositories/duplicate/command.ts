import { createRunOfIds } from "@/database";
import { type RepositoryContext, type Shared, withTransaction } from "../context";
import type { ConversationRepository } from "../conversations/conversationRepository";
import { ConversationNotFoundError } from "../errors";
import type { Conversation } from "../records/types";
import { eraseConversations } from "../trash/erase";
import { copyMessages } from "./messages";
import { copyMerges, copyRelations } from "./structure";

export interface DuplicateConversationInput {
  conversationId: string;
  /** When absent the copy takes the original's title; null leaves it untitled. */
  title?: string | null;
}

export interface DuplicateConversationResult {
  conversation: Conversation;
  messageCount: number;
}

const withoutEvents = (ctx: RepositoryContext): RepositoryContext => ({
  ...ctx,
  emit() {},
  boundTo: (tx) => withoutEvents(ctx.boundTo(tx)),
});

/** The time of deletion of a copy that isn't shown yet. No real deletion is so old. */
const HIDDEN_SINCE = 0;

/** Makes the empty copy, which counts as deleted long ago until `reveal`. */
function begin(ctx: RepositoryContext, shared: Shared<ConversationRepository>, title: string | null) {
  return withTransaction(withoutEvents(ctx), async (ctx) => {
    const copy = await shared.within(ctx).createConversation({ title });
    await ctx.driver.runAsync("UPDATE conversations SET deleted_at_ms = ? WHERE id = ?", [
      HIDDEN_SINCE,
      copy.id,
    ]);
    return copy;
  });
}

function reveal(ctx: RepositoryContext, conversationId: string, messageIds: Iterable<string>) {
  return withTransaction(ctx, async ({ driver, clock, emit }) => {
    await driver.runAsync(
      `UPDATE conversations SET last_activity_at_ms = ?1, updated_at_ms = ?1, duplicated_at_ms = ?1,
         deleted_at_ms = NULL WHERE id = ?2`,
      [clock.now(), conversationId],
    );
    emit({ type: "conversation.created", conversationId });
    for (const messageId of messageIds) emit({ type: "message.created", conversationId, messageId });
  });
}

/**
 * Copies a conversation's live messages with all that links them. Attachments are shared, not copied. A long
 * one takes several transactions, so that reads needn't wait for all of it. Nobody sees the copy before the
 * last one; should the app end earlier, `eraseCutOffCopies` removes it.
 */
export function createDuplicateConversation(ctx: RepositoryContext, shared: Shared<ConversationRepository>) {
  return ({ conversationId, title }: DuplicateConversationInput): Promise<DuplicateConversationResult> =>
    ctx.tx.takeTurn(async (tx) => {
      const turn = { ...ctx.boundTo(tx), ids: createRunOfIds(ctx.ids) };
      const conversations = shared.within(turn);
      const original = await conversations.getConversation(conversationId);
      if (!original) throw new ConversationNotFoundError(conversationId);
      const copy = await begin(turn, shared, title === undefined ? original.title : title);
      const copyAll = async () => {
        const copies = await copyMessages(turn, conversationId, copy.id);
        await copyRelations(turn, copies);
        await copyMerges(turn, copies);
        await reveal(turn, copy.id, copies.values());
        return copies.size;
      };
      const messageCount = await copyAll().catch(async (error: unknown) => {
        await withTransaction(turn, (ctx) => eraseConversations(ctx, [copy.id])).catch(() => {});
        throw error;
      });
      return { conversation: (await conversations.getConversation(copy.id)) ?? copy, messageCount };
    });
}

/** For the opening of a notebook: removes what a duplication left that the end of the app cut off. */
export async function eraseCutOffCopies(ctx: RepositoryContext): Promise<void> {
  const hidden = await ctx.driver.getAllAsync<{ id: string }>(
    "SELECT id FROM conversations WHERE deleted_at_ms = ?",
    [HIDDEN_SINCE],
  );
  const ids = hidden.map(({ id }) => id);
  if (ids.length > 0) await withTransaction(ctx, (ctx) => eraseConversations(ctx, ids));
}
