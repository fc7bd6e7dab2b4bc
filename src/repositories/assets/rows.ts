/*
 * Turns rows read from the `assets` table into `Asset` records and looks up single assets by id. A
 * collected asset counts as missing here: `readLiveAsset` answers null for it, and
 * `assertLiveAsset` builds on that lookup to throw instead.
 */
import type { SqlDriver } from "@/database";
import { type AssetKind, AssetNotFoundError } from "@/domain";
import type { Asset } from "./records";

/** For a select that names the `assets` table `a`. */
export const ASSET_COLUMNS = `a.id, a.kind, a.mime_type, a.display_name, a.size_bytes, a.width, a.height,
  a.duration_ms, a.storage_key, a.created_at_ms`;

export interface AssetRow {
  id: string;
  kind: AssetKind;
  mime_type: string;
  display_name: string;
  size_bytes: number;
  width: number | null;
  height: number | null;
  duration_ms: number | null;
  storage_key: string;
  created_at_ms: number;
  /**
   * The last three fields are not in `ASSET_COLUMNS`, so they stay undefined unless a select adds
   * them.
   */
  caption?: string | null;
  message_id?: string;
  position?: number;
}

export function toAsset(row: AssetRow): Asset {
  const asset: Asset = {
    id: row.id,
    kind: row.kind,
    mimeType: row.mime_type,
    displayName: row.display_name,
    sizeBytes: row.size_bytes,
    width: row.width,
    height: row.height,
    durationMs: row.duration_ms,
    storageKey: row.storage_key,
    createdAt: row.created_at_ms,
  };
  // An empty caption is left out just like a null one. The position is compared with undefined
  // instead, because 0 is falsy and would otherwise be lost.
  if (row.caption) asset.caption = row.caption;
  if (row.message_id !== undefined) asset.messageId = row.message_id;
  if (row.position !== undefined) asset.position = row.position;
  return asset;
}

/** The asset, unless it is missing or collected. */
export async function readLiveAsset(driver: SqlDriver, assetId: string): Promise<Asset | null> {
  const row = await driver.getFirstAsync<AssetRow>(
    `SELECT ${ASSET_COLUMNS} FROM assets a WHERE a.id = ? AND a.collected_at_ms IS NULL`,
    [assetId],
  );
  return row && toAsset(row);
}

export async function assertLiveAsset(driver: SqlDriver, assetId: string): Promise<void> {
  if (!(await readLiveAsset(driver, assetId))) throw new AssetNotFoundError(assetId);
}
