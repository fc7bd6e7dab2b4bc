import type { DatabaseClient, MessageWithRelation } from "@/repositories/client";

/** The message itself, or the combined one that stands in the conversation in its place. */
export async function messageInSight(
  db: DatabaseClient,
  message: MessageWithRelation | null,
): Promise<MessageWithRelation | null> {
  const hidden = message?.mergedInto?.mode === "collapse" ? message.mergedInto : null;
  return hidden ? messageInSight(db, await db.messages.getMessage(hidden.destinationMessageId)) : message;
}
