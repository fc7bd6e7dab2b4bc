import { nativeBaselineNumber } from "@/platform/build";
import { runAfterInteractions } from "@/platform/idle";
import { isDiskFull } from "@/platform/storage/roomLeft";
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
  assetIdsInUse(db: Pick<DatabaseClient, "selection" | "portable">): Promise<readonly string[]>;
}

/** For all that removes assets for good. */
export function assetRemoval(
  db: Pick<DatabaseClient, "assets" | "selection" | "portable">,
  keeping: Pick<AssetKeeping, "deleteAssetBytes" | "assetIdsInUse">,
) {
  return {
    assets: db.assets,
    deleteBytes: keeping.deleteAssetBytes,
    inUseElsewhere: () => keeping.assetIdsInUse(db),
  } satisfies AssetRemoval;
}

/**
 * Whoever deletes on a full disk wants the room now, so there the files of deleted messages don't wait out their week.
 * An undone reply is deleted too, but its files are in a tray by the time that this asks.
 */
export function freeFilesOnFullDisk(db: DatabaseClient, loadKeeping: () => Promise<AssetKeeping>): void {
  let deleted: string[] = [];
  async function free(): Promise<void> {
    const messageIds = deleted;
    deleted = [];
    if ((await db.assets.getMessageAssets(messageIds)).size === 0 || !(await isDiskFull())) return;
    const removal = assetRemoval(db, await loadKeeping());
    await collectOrphanAssets({ ...removal, messageIds, now: Date.now, graceMs: 0 });
  }
  db.events.subscribe((event) => {
    if (event.type !== "message.deleted" || deleted.push(event.messageId) > 1) return;
    // What fails waits for the maintenance.
    runAfterInteractions(() => void free().catch(() => {}));
  });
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
