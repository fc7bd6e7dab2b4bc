import { runAfterInteractions } from "@/platform/idle";
import type { AssetKindUsage, DatabaseClient } from "@/repositories/client";
import { temporaryBytes } from "./temporaryFiles";

export const HEAVIEST_MAX = 30;

export const SLICES = ["database", "photos", "videos", "files", "temporary"] as const;

export type Slice = (typeof SLICES)[number];
export type MediaSlice = "photos" | "videos" | "files";

/** There are no figures of the disk: a browser gives only a quota, and a usage that is wrong after deletions. */
export interface StorageUsage {
  app: Record<Slice, number>;
  appTotal: number;
  counts: Record<MediaSlice, number>;
}

export function sliceOf(kind: string): MediaSlice {
  if (kind === "video") return "videos";
  return kind === "file" ? "files" : "photos";
}

export function foldAssetUsage(rows: readonly AssetKindUsage[]) {
  const bytes = { photos: 0, videos: 0, files: 0 };
  const counts = { photos: 0, videos: 0, files: 0 };
  for (const row of rows) {
    bytes[sliceOf(row.kind)] += row.bytes;
    counts[sliceOf(row.kind)] += row.count;
  }
  return { bytes, counts };
}

/** Attachments count by their recorded sizes, so only the temporary files are walked. */
async function readStorageUsage(db: DatabaseClient): Promise<StorageUsage> {
  // A figure that fails counts as nothing, so that the others are still shown.
  const [rows, database, temporary] = await Promise.all([
    db.assets.usageByKind(),
    db.databaseBytes().catch(() => 0),
    temporaryBytes().catch(() => 0),
  ]);
  const { bytes, counts } = foldAssetUsage(rows);
  const app = { database, ...bytes, temporary };
  return { app, appTotal: SLICES.reduce((sum, slice) => sum + app[slice], 0), counts };
}

/** Keeps the last answer for each database, so that a card paints at once; loads that overlap share one. */
function lastMeasurement<Value>(measure: (db: DatabaseClient) => Promise<Value>) {
  const values = new WeakMap<DatabaseClient, Value>();
  const loads = new WeakMap<DatabaseClient, Promise<Value>>();
  async function loadAfresh(db: DatabaseClient): Promise<Value> {
    const value = await measure(db);
    values.set(db, value);
    return value;
  }
  return {
    peek: (db: DatabaseClient) => values.get(db),
    load(db: DatabaseClient): Promise<Value> {
      const load = loads.get(db) ?? loadAfresh(db).finally(() => loads.delete(db));
      loads.set(db, load);
      return load;
    },
  };
}

export const storageUsageData = lastMeasurement(readStorageUsage);
export const storageHeaviestData = lastMeasurement((db) => db.assets.usageByConversation(HEAVIEST_MAX));

/** Measures ahead, once nothing moves. */
export function prefetchStorage(db: DatabaseClient): void {
  runAfterInteractions(
    () => void Promise.allSettled([storageUsageData.load(db), storageHeaviestData.load(db)]),
  );
}
