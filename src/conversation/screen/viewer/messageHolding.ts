import type { Asset, DatabaseClient, MessageWithRelation } from "@/repositories/client";

/** The message that an attachment belongs to: a combined message shows those of its sources. */
export async function messageHolding(
  db: DatabaseClient,
  messageId: string,
  assetId: string,
): Promise<MessageWithRelation | null> {
  const holds = (assets: readonly Asset[] | undefined) => assets?.some(({ id }) => id === assetId);
  const message = await db.messages.getMessage(messageId);
  if (!message?.merge || holds(message.assets)) return message;
  const provenance = await db.merges.getMergeProvenance(messageId);
  const source = provenance?.sources.find(
    ({ message }) => holds(message?.assets) || holds(message?.mergedAssets?.flat()),
  );
  return source ? messageHolding(db, source.messageId, assetId) : message;
}
