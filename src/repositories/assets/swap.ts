import { AssetNotFoundError, InvalidAssetAttachmentError, MessageNotFoundError } from "@/domain";
import { type RepositoryContext, withTransaction } from "../context";
import type { ReplaceMessageAssetInput, UndoReplaceMessageAssetInput } from "./records";
import { assertLiveAsset } from "./rows";

/** Puts another asset in an attachment's place and answers the edited time that the message had before. */
async function swapMessageAsset(
  ctx: RepositoryContext,
  { messageId, assetId, replacementId }: ReplaceMessageAssetInput,
  editedAtFor: (now: number) => number | null,
): Promise<number | null> {
  const { driver } = ctx;
  const message = await driver.getFirstAsync<{ conversation_id: string; edited_at_ms: number | null }>(
    "SELECT conversation_id, edited_at_ms FROM messages WHERE id = ? AND deleted_at_ms IS NULL",
    [messageId],
  );
  if (!message) throw new MessageNotFoundError(messageId);
  const attachment = (id: string) =>
    driver.getFirstAsync("SELECT 1 FROM message_assets WHERE message_id = ? AND asset_id = ?", [
      messageId,
      id,
    ]);
  if (!(await attachment(assetId))) throw new AssetNotFoundError(assetId);
  await assertLiveAsset(driver, replacementId);
  if (await attachment(replacementId)) throw new InvalidAssetAttachmentError();

  const now = ctx.clock.now();
  await driver.runAsync("UPDATE message_assets SET asset_id = ? WHERE message_id = ? AND asset_id = ?", [
    replacementId,
    messageId,
    assetId,
  ]);
  await driver.runAsync("UPDATE messages SET edited_at_ms = ?, updated_at_ms = ? WHERE id = ?", [
    editedAtFor(now),
    now,
    messageId,
  ]);
  ctx.emit({ type: "message.updated", conversationId: message.conversation_id, messageId });
  return message.edited_at_ms;
}

/** Swaps an attachment for its edited copy; position and caption stay. */
export function createReplaceMessageAsset(ctx: RepositoryContext) {
  return (input: ReplaceMessageAssetInput): Promise<{ previousEditedAt: number | null }> =>
    withTransaction(ctx, async (ctx) => ({
      previousEditedAt: await swapMessageAsset(ctx, input, (now) => now),
    }));
}

export function createUndoReplaceMessageAsset(ctx: RepositoryContext) {
  return ({
    messageId,
    editedId,
    originalId,
    previousEditedAt,
  }: UndoReplaceMessageAssetInput): Promise<void> =>
    withTransaction(ctx, async (ctx) => {
      const swapBack = { messageId, assetId: editedId, replacementId: originalId };
      await swapMessageAsset(ctx, swapBack, () => previousEditedAt);
    });
}
