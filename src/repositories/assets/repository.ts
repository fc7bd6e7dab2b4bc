/*
 * Keeps the records of attachment payloads in the database, while the bytes are stored and deleted
 * elsewhere. An asset is registered, attached to messages, marked as collected once nothing uses
 * it, and purged after its file is gone. Collected rows drop out of live reads and usage figures
 * but remain listed for removal, so an interrupted removal can be repeated. Writes run inside a
 * transaction, and plain reads go straight to the driver.
 */
import { countAsExpired } from "@/database";
import { ASSET_KINDS, InvalidAssetError, isInstant, isStorageKey } from "@/domain";
import { type RepositoryContext, withTransaction } from "../context";
import { LIST, toList } from "../sqlList";
import { attachAssetsToMessage, readMessageAssets } from "./attachments";
import type {
  Asset,
  AssetKindUsage,
  AssetRegisterInput,
  ConversationAsset,
  ConversationAssetUsage,
} from "./records";
import { ASSET_COLUMNS, type AssetRow, readLiveAsset, toAsset } from "./rows";
import { markCollected, SHOWN_BY_A_CONVERSATION } from "./use";

/**
 * Zero passes; fractions, NaN, negatives and integers too large to be exact don't.
 */
const isCount = (value: number) => Number.isSafeInteger(value) && value >= 0;

/**
 * Optional values are checked as 0 when missing or null, so leaving them out passes while a width
 * of -1 fails. The storage key goes first, so an input with several faults reports that one.
 */
function assertRegistrable(input: AssetRegisterInput): void {
  if (!isStorageKey(input.storageKey)) throw new InvalidAssetError("storage_key");
  const wellFormed =
    ASSET_KINDS.includes(input.kind) &&
    input.mimeType.trim() !== "" &&
    input.displayName.trim() !== "" &&
    isCount(input.sizeBytes) &&
    isInstant(input.createdAt ?? 0) &&
    [input.width, input.height, input.durationMs].every((measure) => isCount(measure ?? 0));
  if (!wellFormed) throw new InvalidAssetError("metadata");
}

export type AssetRepository = ReturnType<typeof createAssetRepository>;

export function createAssetRepository(ctx: RepositoryContext) {
  const { driver } = ctx;
  return {
    /** A storage key that is already known answers its asset unchanged, even a collected one. */
    async registerAsset(input: AssetRegisterInput): Promise<Asset> {
      assertRegistrable(input);
      // Lookup and insert share a transaction, so that no other write comes between finding the
      // key unknown and using it.
      return withTransaction(ctx, async ({ driver, ids, clock }) => {
        const known = await driver.getFirstAsync<AssetRow>(
          `SELECT ${ASSET_COLUMNS} FROM assets a WHERE a.storage_key = ?`,
          [input.storageKey],
        );
        // The rest of the input is ignored: a known asset of width 4 stays so when registered
        // again with width 8.
        if (known) return toAsset(known);
        const inserted = await driver.getFirstAsync<AssetRow>(
          `INSERT INTO assets (id, kind, mime_type, display_name, size_bytes, width, height, duration_ms,
             storage_key, created_at_ms)
           VALUES (?, ?, ?, ?, ?, ?, ?, ?, ?, ?) RETURNING *`,
          [
            ids.create(),
            input.kind,
            input.mimeType,
            input.displayName,
            input.sizeBytes,
            input.width ?? null,
            input.height ?? null,
            input.durationMs ?? null,
            input.storageKey,
            input.createdAt ?? clock.now(),
          ],
        );
        // An insert that succeeds returns its row, and one that fails throws, so the cast never
        // hides a missing row.
        return toAsset(inserted as AssetRow);
      });
    },

    // The inner ctx shadows the outer one on purpose of the transaction: all inserts go through
    // it, and a failure at the third asset undoes the first two.
    attachToMessage: (messageId: string, assetIds: readonly string[]) =>
      withTransaction(ctx, (ctx) => attachAssetsToMessage(ctx, messageId, assetIds)),

    // Answers null for a collected asset, even while its row still exists.
    getAsset: (assetId: string) => readLiveAsset(driver, assetId),

    getMessageAssets: (messageIds: readonly string[]) => readMessageAssets(driver, messageIds),

    // Reads the assets alone, without their messages, so unattached ones and those in the trash
    // count as well. A kind without live assets has no entry.
    usageByKind: () =>
      driver.getAllAsync<AssetKindUsage>(
        `SELECT kind, count(*) AS count, sum(size_bytes) AS bytes
         FROM assets WHERE collected_at_ms IS NULL GROUP BY kind ORDER BY kind`,
      ),

    /** The heaviest conversations first; an asset counts once in each conversation that carries it. */
    async usageByConversation(limit: number): Promise<ConversationAssetUsage[]> {
      // DISTINCT comes before the sum, or a photo of 100 bytes in two messages of one conversation
      // would weigh 200. The limit is rounded down and kept to at least 1: 2.7 gives 2, while 0,
      // -3 and NaN give 1. Infinity becomes the largest safe integer, which can be bound as a
      // number.
      const rows = await driver.getAllAsync<Omit<ConversationAssetUsage, "archived"> & { archived: number }>(
        `SELECT c.id AS conversationId, c.title, c.archived_at_ms IS NOT NULL AS archived,
           count(*) AS count, sum(used.size_bytes) AS bytes
         FROM (
           SELECT DISTINCT m.conversation_id, a.id, a.size_bytes
           FROM message_assets ma
           CROSS JOIN messages m ON m.id = ma.message_id AND m.deleted_at_ms IS NULL
           CROSS JOIN assets a ON a.id = ma.asset_id AND a.collected_at_ms IS NULL
         ) used
         JOIN conversations c ON c.id = used.conversation_id AND c.deleted_at_ms IS NULL
         GROUP BY c.id ORDER BY bytes DESC, c.id LIMIT ?`,
        [Math.min(Math.max(Math.floor(limit) || 1, 1), Number.MAX_SAFE_INTEGER)],
      );
      // SQLite has no boolean type and answers the comparison as 0 or 1.
      return rows.map((row) => ({ ...row, archived: row.archived === 1 }));
    },

    /** The attachments of the conversation's live messages, newest message first. */
    async listConversationAssets(conversationId: string): Promise<ConversationAsset[]> {
      // The conversation's own state isn't checked, so one in the trash still lists its
      // attachments. An asset in two messages appears twice, and the position orders those of one
      // message.
      const rows = await driver.getAllAsync<AssetRow & { message_id: string; message_created_at_ms: number }>(
        `SELECT ${ASSET_COLUMNS}, ma.caption, ma.position, m.id AS message_id, m.created_at_ms AS message_created_at_ms
         FROM messages m
         JOIN message_assets ma ON ma.message_id = m.id
         CROSS JOIN assets a ON a.id = ma.asset_id AND a.collected_at_ms IS NULL
         WHERE m.conversation_id = ? AND m.deleted_at_ms IS NULL
         ORDER BY m.created_at_ms DESC, m.id DESC, ma.position`,
        [conversationId],
      );
      return rows.map((row) => ({
        asset: toAsset(row),
        messageId: row.message_id,
        messageCreatedAt: row.message_created_at_ms,
      }));
    },

    /**
     * Marks as collected the assets registered before the cutoff that nothing uses. The database doesn't
     * know what waits in an unsent message: those ids come as `inUseElsewhere`. With `messageIds`, only the
     * attachments of these messages.
     */
    collectOrphans: (
      cutoff: number,
      inUseElsewhere: readonly string[] = [],
      messageIds?: readonly string[],
    ): Promise<Asset[]> =>
      withTransaction(ctx, async (ctx) => {
        // The age test is strict: an asset created exactly at the cutoff stays. A null ?3 lifts
        // the restriction to certain messages, while an empty list matches nothing. Use by a live
        // message is enough to keep an asset, even when its conversation is in the trash; an
        // attachment to a deleted message doesn't count as use.
        const rows = await ctx.driver.getAllAsync<AssetRow>(
          `SELECT ${ASSET_COLUMNS} FROM assets a
           WHERE a.collected_at_ms IS NULL AND a.created_at_ms < ?2
             AND (?3 IS NULL OR a.id IN (
               SELECT asset_id FROM message_assets WHERE message_id IN (SELECT value FROM json_each(?3))))
             AND a.id NOT IN ${LIST} AND a.id NOT IN ${SHOWN_BY_A_CONVERSATION}
             AND NOT EXISTS (
               SELECT 1 FROM message_assets ma JOIN messages m ON m.id = ma.message_id
               WHERE ma.asset_id = a.id AND m.deleted_at_ms IS NULL)`,
          [toList(inUseElsewhere), cutoff, messageIds ? toList(messageIds) : null],
        );
        // Selected and marked in the same transaction, so an asset can't gain a use between the
        // two steps.
        return countAsExpired(ctx.driver, () => markCollected(ctx, rows));
      }),

    /** Deletes the rows of those of the assets that are collected. Their files must be gone already. */
    purgeCollected: (assetIds: readonly string[]): Promise<void> =>
      withTransaction(ctx, ({ driver }) =>
        countAsExpired(driver, async () => {
          // Narrows the given ids to collected assets, so a live id passed by mistake loses
          // nothing. It is a subquery on the assets table, evaluated anew by each statement below.
          const collected = `(SELECT id FROM assets WHERE id IN ${LIST} AND collected_at_ms IS NOT NULL)`;
          const params = [toList(assetIds)];
          await driver.runAsync(`DELETE FROM asset_text_marks WHERE asset_id IN ${collected}`, params);
          await driver.runAsync(`DELETE FROM message_assets WHERE asset_id IN ${collected}`, params);
          // Has to be last: the two deletions above find their rows through the assets, and with
          // those gone they would match nothing.
          await driver.runAsync(`DELETE FROM assets WHERE id IN ${collected}`, params);
        }),
      ),

    // Includes what earlier runs failed to remove. The longest collected come first, with the id
    // settling ties.
    async listCollected(): Promise<Asset[]> {
      const rows = await driver.getAllAsync<AssetRow>(
        `SELECT ${ASSET_COLUMNS} FROM assets a
         WHERE a.collected_at_ms IS NOT NULL ORDER BY a.collected_at_ms, a.id`,
      );
      return rows.map(toAsset);
    },
  };
}
