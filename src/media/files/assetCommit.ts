/**
 * How an asset's directory comes and goes, on the page or in any worker. No browser renames a directory, so
 * a mark stands beside it for as long as it may be incomplete, and whoever changes it holds its lock.
 * After a crash at any step, `settleMarks` leaves the asset whole or gone.
 */
import { fileUri } from "@/platform/files/addresses";
import type { DirectoryEntry, FileSystem } from "@/platform/files/fileSystem";
import { isOutOfRoom } from "@/platform/storage/fullDisk";
import {
  type AssetSource,
  assetDirectoryUri,
  isAssetId,
  payloadUri,
  RECEIPT,
  sourceDirectoryUri,
  storageKeyOf,
} from "./assetPaths";

const STAGING = ".pending-";
const DELETING = ".deleting-";

const markUri = (source: AssetSource, mark: string, id: string) =>
  fileUri(sourceDirectoryUri(source), mark + id);

async function finishRemoval(fs: FileSystem, source: AssetSource, id: string): Promise<void> {
  await fs.remove(assetDirectoryUri(source, id));
  await fs.remove(markUri(source, DELETING, id));
}

async function removeUnderMark(fs: FileSystem, source: AssetSource, id: string): Promise<void> {
  if (await fs.exists(assetDirectoryUri(source, id))) {
    await fs.makeDirectory(markUri(source, DELETING, id)).catch((error) => {
      // A full disk has no room even for the mark, and removing is the way out of that.
      if (!isOutOfRoom(error)) throw error;
    });
  }
  await finishRemoval(fs, source, id);
}

/** Says whether the import had been committed. If not, what it has stored so far goes with it. */
async function dropStaging(fs: FileSystem, source: AssetSource, id: string): Promise<boolean> {
  const directory = assetDirectoryUri(source, id);
  // A commit that was cut off may have left an empty one.
  const committed = Boolean((await fs.read(fileUri(directory, RECEIPT)))?.size);
  try {
    if (!committed) await fs.remove(directory);
    await fs.remove(markUri(source, STAGING, id));
  } catch (error) {
    // A full disk may have no room to note even that. The mark stays for a later recovery, and keeps no import out.
    if (!isOutOfRoom(error)) throw error;
  }
  return committed;
}

export interface Staging {
  /** The payload's own place. */
  payloadUri: string;
  receiptUri: string;
  /** Adds the receipt to the payload. With it the directory counts as whole, so it comes last. */
  commit(): Promise<void>;
}

/** Lends a staging directory for the asset with this id. However the work ends, only a commit survives. */
export function withStaging<Result>(
  fs: FileSystem,
  source: AssetSource,
  id: string,
  work: (staging: Staging) => Promise<Result>,
): Promise<Result> {
  const staging = markUri(source, STAGING, id);
  const receiptUri = fileUri(staging, RECEIPT);
  let committed = false;
  async function commit() {
    await fs.move(receiptUri, fileUri(assetDirectoryUri(source, id), RECEIPT));
    committed = true;
  }
  return fs.withLock(storageKeyOf(source, id), async () => {
    try {
      await fs.makeDirectory(staging);
      return await work({
        payloadUri: payloadUri(source, id),
        receiptUri,
        commit,
      });
    } finally {
      // What can't be dropped now, the next recovery drops.
      await (committed ? fs.remove(staging) : dropStaging(fs, source, id)).catch(() => {});
    }
  });
}

/** Brings in an asset that has its id and receipt already. It replaces a directory of that id. */
export async function storeAssetFiles(
  fs: FileSystem,
  source: AssetSource,
  id: string,
  payload: Blob,
  receipt: Blob | string,
): Promise<void> {
  if (!isAssetId(id)) throw new Error("not the id of an asset");
  await withStaging(fs, source, id, async (staging) => {
    // Before the payload, unlike an import's: that is how `settleMarks` knows a restore.
    await fs.write(staging.receiptUri, receipt);
    await removeUnderMark(fs, source, id);
    await fs.write(staging.payloadUri, payload);
    await staging.commit();
  });
}

/** Removes the asset's directory with all in it. One that is gone already is no error. */
export function removeAssetFiles(fs: FileSystem, source: AssetSource, id: string): Promise<void> {
  return fs.withLock(storageKeyOf(source, id), () => removeUnderMark(fs, source, id));
}

function markedIds(entries: readonly DirectoryEntry[], mark: string): string[] {
  return entries
    .filter(({ name, kind }) => kind === "directory" && name.startsWith(mark))
    .map(({ name }) => name.slice(mark.length))
    .filter(isAssetId);
}

/** Finishes the removals that were stopped halfway, among these entries of the source's folder. */
export async function finishMarkedRemovals(
  fs: FileSystem,
  source: AssetSource,
  entries: readonly DirectoryEntry[],
): Promise<void> {
  for (const id of markedIds(entries, DELETING)) {
    await fs.withLockIfFree(storageKeyOf(source, id), async () => {
      if (await fs.exists(markUri(source, DELETING, id))) await finishRemoval(fs, source, id);
    });
  }
}

/**
 * Clears up after stopped imports and removals, sparing those that still run. Answers the ids of the
 * directories that bore no mark or are whole, and whether an import was lost.
 */
export async function settleMarks(fs: FileSystem, source: AssetSource) {
  const entries = await fs.list(sourceDirectoryUri(source));
  const ids = new Set(markedIds(entries, ""));
  let interrupted = false;
  for (const id of markedIds(entries, STAGING)) {
    const isWhole = await fs.withLockIfFree(storageKeyOf(source, id), async () => {
      // An import that was refused for want of room has left only its mark, and its person knows. A restore has left
      // its receipt too, and says itself that it has failed.
      const wasStopped =
        (await fs.exists(payloadUri(source, id))) &&
        !(await fs.exists(fileUri(markUri(source, STAGING, id), RECEIPT)));
      const committed = await dropStaging(fs, source, id);
      interrupted ||= wasStopped && !committed;
      return committed;
    });
    if (!isWhole) ids.delete(id);
  }
  // A removal that fails keeps its mark, and must not keep imports out.
  await finishMarkedRemovals(fs, source, entries).catch(() => {});
  for (const id of markedIds(entries, DELETING)) ids.delete(id);
  return { ids: [...ids], interrupted };
}
