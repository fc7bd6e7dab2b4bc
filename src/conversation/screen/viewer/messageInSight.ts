import type { DatabaseClient, MessageWithRelation } from "@/repositories/client";

/** The message itself, or the combined one that stands in the conversation in its place. */
export async function messageInSight(
  db: DatabaseClient,
  messageId: string,
): Promise<MessageWithRelation | null> {
  const message = await db.messages.getMessage(messageId);
  const hidden = message?.mergedInto?.mode === "collapse" ? message.mergedInto : null;
  return hidden ? messageInSight(db, hidden.destinationMessageId) : message;
}
