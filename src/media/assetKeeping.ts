/*
 * Supplies the upkeep of asset files: deleting bytes, clearing leftovers and telling which ids are
 * still in use. Clearing goes through the source folders one after another, then the temporary
 * files, then the unlisted pictures, and a rejection at one step keeps the later ones from
 * running.
 */
import { CACHE_URI } from "@/platform/files/addresses";
import { fileSystem } from "@/platform/files/pageFiles";
import type { AssetKeeping } from "@/shell/maintenance";
import { finishMarkedRemovals } from "./files/assetCommit";
import { deleteAssetBytes } from "./files/assetFiles";
import { ASSET_SOURCES, sourceDirectoryUri } from "./files/assetPaths";
import { assetsInHand } from "./files/assetsInHand";
import { clearUnlistedPictures } from "./tray/keptPages";
import { forgetErasedTrays, storedTrayAssetIds } from "./tray/trayRecords";

const TEMPORARY_LIFE_MS = 86_400_000;

async function clearLeftovers(): Promise<void> {
  for (const source of ASSET_SOURCES) {
    const folder = sourceDirectoryUri(source);
    // Asked first, so that a notebook without attachments starts no file worker.
    if (await fileSystem.exists(folder))
      await finishMarkedRemovals(fileSystem, source, await fileSystem.list(folder));
  }
  // No system empties a page's temporary files.
  if (await fileSystem.exists(CACHE_URI)) await fileSystem.removeOlderThan(CACHE_URI, TEMPORARY_LIFE_MS);
  await clearUnlistedPictures();
}

export const assetKeeping: AssetKeeping = {
  deleteAssetBytes,
  clearLeftovers,
  async assetIdsInUse(db) {
    // Awaited before the stored ids are read, so that the list reflects the trays that remain.
    await forgetErasedTrays(db);
    return [...storedTrayAssetIds(), ...assetsInHand.ids()];
  },
};
