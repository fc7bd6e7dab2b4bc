import { CONVERSATION_SELECTION_MAX, MESSAGE_SELECTION_MAX } from "@/domain";
import { batchesOf } from "@/lib/batchesOf";
import type { DatabaseClient } from "../remote";
import type { ConversationIdsInput, DeleteMessagesInput } from "../selection/records";
import { onFullDisk } from "./purgeDriver";

/** What was chosen is deleted only in part: a later batch has failed. */
export class PartlyDeletedError extends Error {
  override readonly name = "PartlyDeletedError";

  constructor(
    readonly deletedIds: readonly string[],
    cause: unknown,
  ) {
    super("only some were deleted", { cause });
  }
}

/** A command takes only so many at once. */
async function deleteInBatches(
  ids: readonly string[],
  size: number,
  command: (batch: string[]) => Promise<unknown>,
): Promise<void> {
  const deleted: string[] = [];
  for (const batch of batchesOf(ids, size)) {
    try {
      await onFullDisk(() => command(batch));
    } catch (error) {
      throw deleted.length > 0 ? new PartlyDeletedError(deleted, error) : error;
    }
    deleted.push(...batch);
  }
}

/** Deletes any number of a conversation's messages, also on a full disk. */
export const deleteChosenMessages = (
  db: Pick<DatabaseClient, "deleteMessages">,
  { conversationId, messageIds }: DeleteMessagesInput,
): Promise<void> =>
  deleteInBatches(messageIds, MESSAGE_SELECTION_MAX, (batch) =>
    db.deleteMessages({ conversationId, messageIds: batch }),
  );

/** Moves any number of conversations to the trash, also on a full disk. */
export const trashConversations = (
  db: Pick<DatabaseClient, "deleteConversations">,
  { conversationIds }: ConversationIdsInput,
): Promise<void> =>
  deleteInBatches(conversationIds, CONVERSATION_SELECTION_MAX, (batch) =>
    db.deleteConversations({ conversationIds: batch }),
  );
