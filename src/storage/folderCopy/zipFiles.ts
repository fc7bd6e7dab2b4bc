import { CACHE_URI, fileUri } from "@/platform/files/addresses";
import type { FileSystem } from "@/platform/files/fileSystem";

/** A zip is written here, and handed over from here. */
export const ZIPS = fileUri(CACHE_URI, "folder-copies");

/** A download may still be reading a younger one. */
export const ZIP_LIFE_MS = 600_000;

/** Each is as large as the whole notebook. None goes while one is being handed over: a share sheet may stay open for long. */
export async function removeOldZips(files: FileSystem): Promise<void> {
  if (await files.exists(ZIPS))
    await files.withLockIfFree(ZIPS, () => files.removeOlderThan(ZIPS, ZIP_LIFE_MS));
}
