/*
 * Lets the guide send messages through the same createMessage as other authors, so a conversation
 * that is missing, archived or in the trash refuses it too.
 */
import { GUIDE_AUTHOR_ID } from "@/domain";
import { type RepositoryContext, type Shared, withTransaction } from "../context";
import type { MessageWithRelation } from "../records/types";
import type { MessageRepository } from "./messageRepository";

/** Writes on behalf of the built-in guide of the first conversation. */
export function createGuideRepository(ctx: RepositoryContext, messages: Shared<MessageRepository>) {
  return {
    async say({
      conversationId,
      text,
    }: {
      conversationId: string;
      text: string;
    }): Promise<MessageWithRelation> {
      // The author's row must exist before a message names it. From the second message on the
      // insert is ignored, so the row keeps its first times.
      await withTransaction(ctx, ({ driver, clock }) =>
        driver.runAsync(
          `INSERT OR IGNORE INTO users (id, display_name, created_at_ms, updated_at_ms)
           VALUES (?1, 'Orvelline', ?2, ?2)`,
          [GUIDE_AUTHOR_ID, clock.now()],
        ),
      );
      return messages.within(ctx).createMessage({ conversationId, authorId: GUIDE_AUTHOR_ID, text });
    },
  };
}
