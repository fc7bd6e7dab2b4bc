import type { Asset } from "./records";
import type { AssetRepository } from "./repository";

/** An asset is never collected before it is this old. */
export const ORPHAN_GRACE_MS = 604_800_000;

/** What is needed to remove collected assets for good. */
export interface AssetRemoval {
  assets: Pick<AssetRepository, "purgeCollected">;
  /** Removes the asset's stored payload, and fails when it can't. */
  deleteBytes(asset: Asset): Promise<void> | void;
  /** Assets that are kept although no row uses them: above all those that wait in unsent messages. */
  inUseElsewhere(): Promise<readonly string[]>;
}

export interface OrphanCollection extends AssetRemoval {
  assets: Pick<AssetRepository, "collectOrphans" | "listCollected" | "purgeCollected">;
  now(): number;
  graceMs?: number;
}

/**
 * Deletes the files first and the rows after them, so that a crash leaves work to repeat and never a file
 * that nothing knows of. An asset whose file can't be deleted stays collected for the next run.
 */
export async function removeCollectedAssets(
  { assets, deleteBytes }: Pick<AssetRemoval, "assets" | "deleteBytes">,
  collected: readonly Asset[],
): Promise<{ purged: number; failed: number }> {
  const gone: string[] = [];
  let failed = 0;
  for (const asset of collected) {
    try {
      await deleteBytes(asset);
      gone.push(asset.id);
    } catch {
      failed += 1;
    }
  }
  if (gone.length > 0) await assets.purgeCollected(gone);
  return { purged: gone.length, failed };
}

/** Removes the files and rows of assets that nothing uses, and of those that an earlier run left behind. */
export async function collectOrphanAssets(
  collection: OrphanCollection,
): Promise<{ collected: number; purged: number; failed: number }> {
  const { assets, graceMs = ORPHAN_GRACE_MS } = collection;
  const inUse = await collection.inUseElsewhere();
  const orphans = await assets.collectOrphans(collection.now() - graceMs, inUse);
  const byId = new Map([...(await assets.listCollected()), ...orphans].map((asset) => [asset.id, asset]));
  return { collected: orphans.length, ...(await removeCollectedAssets(collection, [...byId.values()])) };
}
