import { fileSystem } from "@/platform/files/pageFiles";
import type { AssetKeeping } from "@/shell/maintenance";
import { finishMarkedRemovals } from "./files/assetCommit";
import { deleteAssetBytes } from "./files/assetFiles";
import { ASSET_SOURCES, sourceDirectoryUri } from "./files/assetPaths";
import { storedTrayAssetIds } from "./tray/trayRecords";

async function finishRemovals(): Promise<void> {
  for (const source of ASSET_SOURCES) {
    const folder = sourceDirectoryUri(source);
    // Asked first, so that a notebook without attachments starts no file worker.
    if (await fileSystem.exists(folder))
      await finishMarkedRemovals(fileSystem, source, await fileSystem.list(folder));
  }
}

export const assetKeeping: AssetKeeping = {
  deleteAssetBytes,
  finishRemovals,
  stagedAssetIds: storedTrayAssetIds,
};
