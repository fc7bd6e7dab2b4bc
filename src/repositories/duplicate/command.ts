import { type RepositoryContext, type Shared, withTransaction } from "../context";
import type { ConversationRepository } from "../conversations/conversationRepository";
import { ConversationNotFoundError } from "../errors";
import type { MessageRepository } from "../messages/messageRepository";
import type { Conversation, Message } from "../records/types";
import { type Copies, copyStructure } from "./structure";

export interface DuplicateConversationInput {
  conversationId: string;
  /** When absent the copy takes the original's title; null leaves it untitled. */
  title?: string | null;
}

export interface DuplicateConversationResult {
  conversation: Conversation;
  messageCount: number;
}

async function copyMessages(
  { driver, ids }: RepositoryContext,
  messages: MessageRepository,
  originalId: string,
  conversationId: string,
): Promise<Copies> {
  const originals = await driver.getAllAsync<
    Pick<Message, "id" | "authorId" | "text" | "createdAt" | "editedAt">
  >(
    `SELECT id, author_id AS authorId, text, created_at_ms AS createdAt, edited_at_ms AS editedAt
     FROM messages WHERE conversation_id = ? AND deleted_at_ms IS NULL ORDER BY created_at_ms, id`,
    [originalId],
  );
  const copies = new Map<string, string>();
  for (const { id: original, authorId, text, createdAt, editedAt } of originals) {
    const id = ids.create();
    copies.set(original, id);
    await messages.createMessage({ id, conversationId, authorId, text: text ?? "", createdAt });
    if (editedAt !== null)
      await driver.runAsync("UPDATE messages SET edited_at_ms = ? WHERE id = ?", [editedAt, id]);
  }
  return copies;
}

/** Copies a conversation's live messages with all that links them. Attachments are shared, not copied. */
export function createDuplicateConversation(
  ctx: RepositoryContext,
  messages: Shared<MessageRepository>,
  sharedConversations: Shared<ConversationRepository>,
) {
  return ({ conversationId, title }: DuplicateConversationInput): Promise<DuplicateConversationResult> =>
    withTransaction(ctx, async (ctx) => {
      const conversations = sharedConversations.within(ctx);
      const original = await conversations.getConversation(conversationId);
      if (!original) throw new ConversationNotFoundError(conversationId);
      const copy = await conversations.createConversation({
        title: title === undefined ? original.title : title,
      });
      const copies = await copyMessages(ctx, messages.within(ctx), conversationId, copy.id);
      await copyStructure(ctx, copies);
      await ctx.driver.runAsync(
        "UPDATE conversations SET last_activity_at_ms = ?1, updated_at_ms = ?1, duplicated_at_ms = ?1 WHERE id = ?2",
        [ctx.clock.now(), copy.id],
      );
      return {
        conversation: (await conversations.getConversation(copy.id)) ?? copy,
        messageCount: copies.size,
      };
    });
}
