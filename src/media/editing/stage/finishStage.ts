import { paintedDrawing } from "@/platform/files/manipulateImage";
import { holdFile, releaseFile } from "@/platform/files/pageFiles";
import type { Size } from "@/platform/window";
import { ensureNamedAssetFile } from "../../files/assetFiles";
import type { AttachmentTrayItem } from "../../tray/attachmentTray";
import { fittedSize } from "../imageEdits";
import { drawingOf, flatten, type PictureChanges } from "../picture/flatten";
import { sourceSize } from "../picture/usePictureUrl";
import type { EditedImageFile } from "../renderImage";
import { fullRange } from "../video/trimRange";
import { exportVideo, trimVideo, type VideoEditResult, videoExportAvailable } from "../video/videoEdit";
import { changedAssets, itemOf, needsExport, type StageItem, type StageItems } from "./stageItems";
import { labelOf } from "./textOverlay";

/** Its longer side is this long whatever the video's size, so that its cost doesn't grow with that. */
const OVERLAY_BOX = { width: 1280, height: 1280 };

/** Who takes the new files over. A rejection counts as a failed finish. */
export interface StageOwner {
  onEditAsset(asset: AttachmentTrayItem, file: EditedImageFile): Promise<void>;
  /** Without it videos stay as they are. */
  onTrimAsset?(asset: AttachmentTrayItem, result: VideoEditResult): Promise<void>;
}

export const exportsVideos = (owner: StageOwner): boolean =>
  owner.onTrimAsset !== undefined && videoExportAvailable();

const changesOf = (item: StageItem): PictureChanges => ({
  ...item,
  labels: item.texts.map((text) => (size: Size) => labelOf(text, size)),
});

/** The strokes and texts alone, as a held file; null without any. */
async function overlayOf(asset: AttachmentTrayItem, item: StageItem): Promise<string | null> {
  const draw = drawingOf(changesOf(item));
  if (!draw) return null;
  const { width, height } = fittedSize(sourceSize(asset), item.edits, OVERLAY_BOX, true);
  const drawing = draw({ width: Math.max(2, width), height: Math.max(2, height) });
  return holdFile(await paintedDrawing(drawing), "overlay.png");
}

async function renderVideo(
  asset: AttachmentTrayItem,
  item: StageItem,
  exportOn: boolean,
  onProgress: (fraction: number) => void,
): Promise<VideoEditResult | null> {
  const range = item.trim ?? fullRange(asset.durationMs ?? 0);
  const uri = await ensureNamedAssetFile(asset);
  if (!uri) return null;
  const exported = exportOn && needsExport(item);
  const overlayUri = exported ? await overlayOf(asset, item) : null;
  // Only now, because the progress brings the button that cancels the job.
  onProgress(0);
  if (!exported) return trimVideo(uri, range.startMs, range.endMs, onProgress);
  const options = { ...range, ...item.edits, mute: item.muted, overlayUri };
  return exportVideo(uri, options, onProgress).finally(() => overlayUri && releaseFile(overlayUri));
}

/** Makes the new files one after another. What was handed over before a failure stays with the owner. */
export async function finishStage(
  assets: readonly AttachmentTrayItem[],
  items: StageItems,
  owner: StageOwner,
  onProgress: (fraction: number) => void,
): Promise<void> {
  const exportOn = exportsVideos(owner);
  for (const asset of changedAssets(assets, items, exportOn)) {
    const item = itemOf(items, asset.id);
    if (asset.kind === "image") {
      await owner.onEditAsset(asset, await flatten(asset, changesOf(item)));
    } else if (owner.onTrimAsset) {
      const result = await renderVideo(asset, item, exportOn, onProgress);
      if (!result) throw new Error("unavailable");
      await owner.onTrimAsset(asset, result);
    }
  }
}
