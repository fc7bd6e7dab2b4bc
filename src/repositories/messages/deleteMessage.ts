/*
 * Marks a message as deleted within one transaction, ends its open edit sessions and, for a
 * combined message, announces that its merge no longer applies. The record it answers is read
 * before the transaction ends.
 */
import type { RepositoryContext, Shared } from "../context";
import type { MessageWithRelation } from "../records/types";
import { freeingTransaction } from "../trash/freeingTransaction";
import { clearEditSessionsForMessage } from "../unsent/editSessions";
import { type MessageRepository, readRequired } from "./messageRepository";

/** Deletes a message softly; deleting it again changes nothing. The sources of a combined one show again. */
export function createDeleteMessage(ctx: RepositoryContext, messages: Shared<MessageRepository>) {
  return async function deleteMessage({ messageId }: { messageId: string }): Promise<MessageWithRelation> {
    return freeingTransaction(ctx, async (ctx) => {
      const repository = messages.within(ctx);
      const message = await readRequired(repository, messageId);
      // Returning here keeps the first deletion's time and emits no second round of events;
      // softDeleteMessage would throw for such a message.
      if (message.deletedAt !== null) return message;
      await clearEditSessionsForMessage(ctx.driver, messageId);
      await repository.softDeleteMessage(messageId);
      if (message.merge) {
        ctx.emit({
          type: "merge.deactivated",
          conversationId: message.conversationId,
          mergeId: message.merge.mergeId,
          destinationMessageId: messageId,
        });
      }
      // The record from above still has deletedAt null, so it is read anew.
      return readRequired(repository, messageId);
    });
  };
}
