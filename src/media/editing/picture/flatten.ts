import type { Drawing, DrawnLabel } from "@/platform/files/drawing";
import type { Size } from "@/platform/window";
import { assetUri } from "../../files/assetFiles";
import type { AttachmentTrayItem } from "../../tray/attachmentTray";
import type { ImageEdits } from "../imageEdits";
import { type EditedImageFile, renderEditedImage } from "../renderImage";
import { drawnPath, type Stroke } from "../strokes";

export interface PictureChanges {
  edits: ImageEdits;
  strokes: readonly Stroke[];
  /** Each text, for a picture of a given size. */
  labels: readonly ((size: Size) => DrawnLabel)[];
}

/** Nothing when nothing is drawn or written. */
export function drawingOf({ strokes, labels }: PictureChanges): ((size: Size) => Drawing) | undefined {
  if (strokes.length + labels.length === 0) return undefined;
  return (size) => ({
    ...size,
    paths: strokes.map((stroke) => drawnPath(stroke, size)),
    labels: labels.map((label) => label(size)),
  });
}

/** A new file that shows what the editor has shown. */
export async function flatten(asset: AttachmentTrayItem, changes: PictureChanges): Promise<EditedImageFile> {
  const uri = assetUri(asset);
  if (!uri) throw new Error("unavailable");
  return renderEditedImage({ ...asset, uri }, changes.edits, drawingOf(changes));
}
