import { nativeBaselineNumber } from "@/platform/build";
import { removeLegacyDocumentsCopies } from "@/platform/storage/storageDirectories";
import {
  type Asset,
  type AssetRemoval,
  collectOrphanAssets,
  type DatabaseClient,
  purgeExpiredTrash,
} from "@/repositories/client";

const LEGACY_REMOVAL_BASELINE = 14;

/** What the maintenance needs of the features above it. */
export interface AssetKeeping {
  deleteAssetBytes(asset: Asset): Promise<void> | void;
  /** Finishes the deletions of files that were stopped halfway, and removes old temporary files. */
  clearLeftovers(): Promise<void> | void;
  /** Assets that no row may use yet or any more: those that wait in an unsent message, or that an Undo needs. */
  assetIdsInUse(db: Pick<DatabaseClient, "selection">): Promise<readonly string[]>;
}

/** For all that removes assets for good. */
export function assetRemoval(
  db: Pick<DatabaseClient, "assets" | "selection">,
  keeping: Pick<AssetKeeping, "deleteAssetBytes" | "assetIdsInUse">,
) {
  return {
    assets: db.assets,
    deleteBytes: keeping.deleteAssetBytes,
    inUseElsewhere: () => keeping.assetIdsInUse(db),
  } satisfies AssetRemoval;
}

/** Tidies up after a start. A step that fails says nothing, stops no other, and is tried at the next start. */
export async function runStartUpMaintenance(db: DatabaseClient, keeping: AssetKeeping): Promise<void> {
  const removal = assetRemoval(db, keeping);
  const steps = [
    () => (nativeBaselineNumber() ?? 0) >= LEGACY_REMOVAL_BASELINE && removeLegacyDocumentsCopies(),
    () => purgeExpiredTrash({ ...db, ...removal }),
    () => collectOrphanAssets({ ...removal, now: Date.now }),
    keeping.clearLeftovers,
  ];
  for (const step of steps) {
    await Promise.resolve()
      .then<unknown>(step)
      .catch(() => {});
  }
}
