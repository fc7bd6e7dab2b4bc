/*
 * Replaces one asset attached to a message with another, and can put the first one back. Both
 * commands run `swapMessageAsset` in a transaction and differ in the function they pass for the
 * message's edit time. The result of a replacement carries the earlier edit time, the new one and,
 * if a caption was given, the earlier caption, which are values the undo takes as input.
 */
import { AssetNotFoundError, InvalidAssetAttachmentError, MessageNotFoundError } from "@/domain";
import { type RepositoryContext, withTransaction } from "../context";
import type { ReplacedMessageAsset, ReplaceMessageAssetInput, UndoReplaceMessageAssetInput } from "./records";
import { assertLiveAsset } from "./rows";

/** Puts another asset in an attachment's place and answers what was there before. */
async function swapMessageAsset(
  ctx: RepositoryContext,
  { messageId, assetId, replacementId, caption }: ReplaceMessageAssetInput,
  editedAtFor: (now: number, current: number | null) => number | null,
): Promise<ReplacedMessageAsset> {
  const { driver } = ctx;
  const message = await driver.getFirstAsync<{ conversation_id: string; edited_at_ms: number | null }>(
    "SELECT conversation_id, edited_at_ms FROM messages WHERE id = ? AND deleted_at_ms IS NULL",
    [messageId],
  );
  if (!message) throw new MessageNotFoundError(messageId);
  const attachment = (id: string) =>
    driver.getFirstAsync<{ caption: string | null }>(
      "SELECT caption FROM message_assets WHERE message_id = ? AND asset_id = ?",
      [messageId, id],
    );
  const before = await attachment(assetId);
  if (!before) throw new AssetNotFoundError(assetId);
  await assertLiveAsset(driver, replacementId);
  const captioned = caption !== undefined;
  // Naming the same asset on both sides is allowed only with a caption. The lookup below would
  // find the attachment itself, so it is skipped then; without a caption the same id is refused as
  // already attached.
  const captionOnly = captioned && replacementId === assetId;
  if (!captionOnly && (await attachment(replacementId))) throw new InvalidAssetAttachmentError();

  const now = ctx.clock.now();
  // The row is updated in place, so its other columns stay. An undefined caption keeps the old
  // one, while null or "  " clears it.
  await driver.runAsync(
    "UPDATE message_assets SET asset_id = ?, caption = ? WHERE message_id = ? AND asset_id = ?",
    [replacementId, captioned ? caption?.trim() || null : before.caption, messageId, assetId],
  );
  await driver.runAsync("UPDATE messages SET edited_at_ms = ?, updated_at_ms = ? WHERE id = ?", [
    editedAtFor(now, message.edited_at_ms),
    now,
    messageId,
  ]);
  ctx.emit({ type: "message.updated", conversationId: message.conversation_id, messageId });
  return {
    previousEditedAt: message.edited_at_ms,
    editedAt: now,
    ...(captioned && { previousCaption: before.caption }),
  };
}

/** Swaps an attachment for its edited copy, in the same position. */
export function createReplaceMessageAsset(ctx: RepositoryContext) {
  return (input: ReplaceMessageAssetInput): Promise<ReplacedMessageAsset> =>
    withTransaction(ctx, (ctx) => swapMessageAsset(ctx, input, (now) => now));
}

export function createUndoReplaceMessageAsset(ctx: RepositoryContext) {
  return ({
    messageId,
    editedId,
    originalId,
    previousEditedAt,
    editedAt,
    previousCaption,
  }: UndoReplaceMessageAssetInput): Promise<void> =>
    withTransaction(ctx, async (ctx) => {
      // The swap back passes the same checks, so it fails if the original has been collected
      // meanwhile.
      const swapBack = { messageId, assetId: editedId, replacementId: originalId, caption: previousCaption };
      // The old edit time returns only if the message still bears this replacement's stamp.
      // Replaced at 50 and edited again at 60, it keeps 60; without an `editedAt` to compare, the
      // old time is restored regardless.
      await swapMessageAsset(ctx, swapBack, (_now, current) =>
        editedAt === undefined || current === editedAt ? previousEditedAt : current,
      );
    });
}
