/*
 * Starts a conversation by creating it and sending its first note within one transaction. The new
 * id links the two steps, so the order is fixed. A note that is refused, for instance a blank one,
 * throws after the conversation was created, and the transaction takes the conversation back.
 */
import { type RepositoryContext, type Shared, withTransaction } from "../context";
import type { ConversationRepository } from "../conversations/conversationRepository";
import type { DraftRepository } from "../unsent/composeDrafts";
import type { MessageRepository } from "./messageRepository";
import { createSendMessage } from "./sendMessage";
import type { SendMessageInput } from "./types";

export interface StartConversationInput extends Pick<SendMessageInput, "text" | "marks"> {
  title: string;
}

/** Makes a conversation with its first note: both, or nothing. Answers the conversation's id. */
export function createStartConversation(
  ctx: RepositoryContext,
  conversations: Shared<ConversationRepository>,
  messages: Shared<MessageRepository>,
  drafts: Shared<DraftRepository>,
) {
  return ({ title, ...note }: StartConversationInput): Promise<string> =>
    withTransaction(ctx, async (ctx) => {
      const { id } = await conversations.within(ctx).createConversation({ title });
      // Built from the inner context, so that the note is written on the transaction that holds
      // the new conversation.
      const sendMessage = createSendMessage(ctx, messages, drafts);
      await sendMessage({ ...note, conversationId: id, draft: { kind: "none" } });
      return id;
    });
}
