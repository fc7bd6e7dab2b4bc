import type { SqlDriver } from "@/database";
import { InvalidAssetAttachmentError, MAX_MESSAGE_ASSETS } from "@/domain";
import type { RepositoryContext } from "../context";
import { LIST, toList } from "../sqlList";
import type { Asset } from "./records";
import { ASSET_COLUMNS, type AssetRow, assertLiveAsset, toAsset } from "./rows";

/** Attaches the assets in list order, inside the caller's transaction. Captions are keyed by asset id. */
export async function attachAssetsToMessage(
  { driver }: RepositoryContext,
  messageId: string,
  assetIds: readonly string[],
  captions: Readonly<Record<string, string>> = {},
): Promise<void> {
  if (assetIds.length > MAX_MESSAGE_ASSETS || new Set(assetIds).size < assetIds.length) {
    throw new InvalidAssetAttachmentError();
  }
  for (const [position, assetId] of assetIds.entries()) {
    await assertLiveAsset(driver, assetId);
    await driver.runAsync(
      "INSERT INTO message_assets (message_id, asset_id, position, caption) VALUES (?, ?, ?, ?)",
      [messageId, assetId, position, captions[assetId]?.trim() || null],
    );
  }
}

/** The live attachments of each message, in order and with their captions; a message without any is absent. */
export async function readMessageAssets(
  driver: SqlDriver,
  messageIds: readonly string[],
): Promise<Map<string, Asset[]>> {
  const byMessage = new Map<string, Asset[]>();
  if (messageIds.length === 0) return byMessage;
  const rows = await driver.getAllAsync<AssetRow & { message_id: string }>(
    `SELECT ma.message_id, ma.caption, ma.position, ${ASSET_COLUMNS}
     FROM message_assets ma CROSS JOIN assets a ON a.id = ma.asset_id
     WHERE ma.message_id IN ${LIST} AND a.collected_at_ms IS NULL
     ORDER BY ma.message_id, ma.position`,
    [toList(messageIds)],
  );
  for (const row of rows) {
    const assets = byMessage.get(row.message_id);
    if (assets) assets.push(toAsset(row));
    else byMessage.set(row.message_id, [toAsset(row)]);
  }
  return byMessage;
}

/** Adds `assets` to the messages that have live attachments; the others are returned as they are. */
export async function withAssets<Message extends { id: string }>(
  driver: SqlDriver,
  messages: readonly Message[],
): Promise<(Message & { assets?: Asset[] })[]> {
  const byMessage = await readMessageAssets(
    driver,
    messages.map((message) => message.id),
  );
  return messages.map((message) => {
    const assets = byMessage.get(message.id);
    return assets ? { ...message, assets } : message;
  });
}
