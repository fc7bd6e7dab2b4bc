import { inParallel } from "@/lib/inParallel";
import { hasRoom } from "@/platform/storage/roomLeft";
import type { Asset } from "./records";
import type { AssetRepository } from "./repository";

/** An asset is never collected before it is this old. */
export const ORPHAN_GRACE_MS = 604_800_000;

/** What is needed to remove collected assets for good. */
export interface AssetRemoval {
  assets: Pick<AssetRepository, "listCollected" | "purgeCollected">;
  /** Removes the asset's stored payload, and fails when it can't. */
  deleteBytes(asset: Asset): Promise<void> | void;
  /** Assets that are kept although no row uses them: above all those that wait in unsent messages. */
  inUseElsewhere(): Promise<readonly string[]>;
}

export interface OrphanCollection extends AssetRemoval {
  assets: Pick<AssetRepository, "collectOrphans" | "listCollected" | "purgeCollected">;
  now(): number;
  graceMs?: number;
  /** Only what these messages carry. */
  messageIds?: readonly string[];
}

let line: Promise<unknown> = Promise.resolve();

/**
 * For work that lets files of assets go, one after the other. It may have to wait for a restore, so it asks the
 * database only once it runs.
 */
export function inRemovalLine<Result>(work: () => Promise<Result>): Promise<Result> {
  const result = line.then(work);
  line = result.catch(() => {});
  return result;
}

/**
 * A restore takes the files that it finds for its own. This resolves once none of them is about to go; later removals
 * wait until the answered function is called.
 */
export const holdRemovals = (): Promise<() => void> =>
  new Promise((hold) => void inRemovalLine(() => new Promise<void>(hold)));

/**
 * Deletes the files first and the rows after them, so that a crash leaves work to repeat and never a file
 * that nothing knows of. An asset whose file can't be deleted stays collected for the next run.
 */
export function removeCollectedAssets({
  assets,
  deleteBytes,
}: Pick<AssetRemoval, "assets" | "deleteBytes">): Promise<{ purged: number; failed: number }> {
  return inRemovalLine(async () => {
    const collected = await assets.listCollected();
    if (collected.length === 0) return { purged: 0, failed: 0 };
    const gone: string[] = [];
    const remove = async (asset: Asset) => {
      try {
        await deleteBytes(asset);
        gone.push(asset.id);
      } catch {
        // It is counted below.
      }
    };
    const hadRoom = await hasRoom();
    // On a full disk, the proof of room for one would take the room that another has just made for its own removal.
    await inParallel(collected, remove, hadRoom ? undefined : 1);
    if (gone.length > 0) await assets.purgeCollected(gone);
    // Takes back the reserve that was given up, or the next deletion on a full disk would fail.
    if (!hadRoom) await hasRoom();
    return { purged: gone.length, failed: collected.length - gone.length };
  });
}

/** Removes the files and rows of assets that nothing uses, and of those that an earlier run left behind. */
export async function collectOrphanAssets(
  collection: OrphanCollection,
): Promise<{ collected: number; purged: number; failed: number }> {
  const { assets, graceMs = ORPHAN_GRACE_MS, messageIds } = collection;
  const inUse = await collection.inUseElsewhere();
  const orphans = await assets.collectOrphans(collection.now() - graceMs, inUse, messageIds);
  return { collected: orphans.length, ...(await removeCollectedAssets(collection)) };
}
