/*
 * Turns what an editor made into a registered asset. Pictures and videos go the same way: import
 * gives a candidate, the candidate is registered as "media", and the file or result is let go at
 * the end, even after a failure. A picture also gets a tray entry, which is begun before its
 * import.
 */
import { releaseFile } from "@/platform/files/pageFiles";
import type { Asset, AssetRepository } from "@/repositories/client";
import { withoutEnding } from "../files/assetNames";
import { showInTray } from "../files/pictureChoice";
import { beginTrayPicture } from "../import/mediaImport";
import { registerCandidate } from "../import/registerImport";
import { importEditedImage, importEditedVideo } from "../import/systemMedia";
import type { EditedImageFile } from "./renderImage";
import { discardVideoResult, type VideoEditResult } from "./video/videoEdit";

type Assets = Pick<AssetRepository, "registerAsset" | "getAsset">;

const MAX_NAME_LENGTH = 200;

export function trimmedName(displayName: string): string {
  // The limit holds for the stem alone; the ending adds 14 more characters.
  const stem = withoutEnding(displayName).slice(0, MAX_NAME_LENGTH);
  return `${stem || "Video"} (trimmed).mp4`;
}

/** Makes an edited picture an asset, and lets go of its file whatever happens. */
export async function registerEditedImage(assets: Assets, file: EditedImageFile): Promise<Asset> {
  const { width, height } = file;
  const drawn = beginTrayPicture({ ...file, metadata: { type: "image", width, height } });
  try {
    const asset = await registerCandidate(assets, "media", await importEditedImage(file));
    // Not awaited, so the caller gets the asset without waiting for the tray.
    void showInTray(asset, drawn, Promise.resolve());
    return asset;
  } finally {
    releaseFile(file.uri);
  }
}

/** The same for a cut or exported video. */
export function registerEditedVideo(
  assets: Assets,
  result: VideoEditResult,
  source: Pick<Asset, "displayName" | "width" | "height">,
): Promise<Asset> {
  // The result's own size comes first, then the source's, and 0 stands for a side that neither
  // knows.
  const size = { width: result.width ?? source.width ?? 0, height: result.height ?? source.height ?? 0 };
  return importEditedVideo({ ...result, ...size, name: trimmedName(source.displayName) })
    .then((candidate) => registerCandidate(assets, "media", candidate))
    .finally(() => discardVideoResult(result));
}
