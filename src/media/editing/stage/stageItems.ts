import { formatSize } from "@/message/attachmentFacts";
import type { Size } from "@/platform/window";
import type { AttachmentTrayItem } from "../../tray/attachmentTray";
import { type ImageEdits, isEdited, NO_EDITS, rotatedBy } from "../imageEdits";
import { remapStrokes, type Stroke } from "../strokes";
import { estimatedBytes, fullRange, isCut, rangeLengthMs, type TrimRange } from "../video/trimRange";
import { remapTexts, type TextOverlay } from "./textOverlay";

/** What was done to one photo or video on the stage. */
export interface StageItem {
  edits: ImageEdits;
  strokes: readonly Stroke[];
  texts: readonly TextOverlay[];
  /** Null is the whole video. */
  trim: TrimRange | null;
  muted: boolean;
}

/** By asset id. */
export type StageItems = ReadonlyMap<string, StageItem>;

type StageAsset = Pick<AttachmentTrayItem, "id" | "kind" | "durationMs" | "sizeBytes">;

export const EMPTY_ITEM: StageItem = { edits: NO_EDITS, strokes: [], texts: [], trim: null, muted: false };

export const itemOf = (items: StageItems, assetId: string): StageItem => items.get(assetId) ?? EMPTY_ITEM;

export const patchItem = (items: StageItems, assetId: string, patch: Partial<StageItem>): StageItems =>
  new Map(items).set(assetId, { ...itemOf(items, assetId), ...patch });

/** The item under other edits, with its strokes and texts still on their spots. */
export function withEdits(item: StageItem, edits: ImageEdits, source: Size): StageItem {
  const strokes = remapStrokes(item.strokes, item.edits, edits, source);
  return { ...item, edits, strokes, texts: remapTexts(item.texts, item.edits, edits, source) };
}

/** One quarter turn more. The crop turns too, or it would show another part of the picture. */
export function turnedOnce({ rotation, flipped, crop }: ImageEdits): ImageEdits {
  const turned = { rotation: rotatedBy(rotation, 1), flipped, crop };
  if (!crop) return turned;
  const { x, y, width, height } = crop;
  // Seen in a mirror, the picture turns the other way.
  const corner = flipped ? { x: y, y: 1 - x - width } : { x: 1 - y - height, y: x };
  return { ...turned, crop: { ...corner, width: height, height: width } };
}

export const itemEdited = ({ edits, strokes, texts }: StageItem): boolean =>
  isEdited(edits) || strokes.length > 0 || texts.length > 0;

/** A cut alone isn't enough for this video. */
export const needsExport = (item: StageItem): boolean => itemEdited(item) || item.muted;

const isTrimmed = ({ durationMs }: StageAsset, { trim }: StageItem) =>
  Boolean(trim && durationMs && isCut(trim, durationMs));

/** What gets a new file, in the order in which they are made: the photos, then the videos. */
export function changedAssets<A extends StageAsset>(
  assets: readonly A[],
  items: StageItems,
  exportOn: boolean,
): A[] {
  const photos = assets.filter(({ id, kind }) => kind === "image" && itemEdited(itemOf(items, id)));
  const videos = assets.filter((asset) => {
    const item = itemOf(items, asset.id);
    return asset.kind === "video" && (isTrimmed(asset, item) || (exportOn && needsExport(item)));
  });
  return [...photos, ...videos];
}

function formatClock(ms: number): string {
  const seconds = Math.round(ms / 1000);
  return `${Math.floor(seconds / 60)}:${String(seconds % 60).padStart(2, "0")}`;
}

/** A picture's place and size, or a video's length and size as it is going to be. */
export function infoChipText(
  asset: StageAsset,
  { index, total }: { index: number; total: number },
  item: StageItem,
  exportOn: boolean,
): string {
  const { kind, durationMs, sizeBytes } = asset;
  const size = formatSize(sizeBytes);
  if (kind !== "video" || !durationMs) return total > 1 ? `${index + 1}/${total} · ${size}` : size;
  if (!isTrimmed(asset, item) && !(exportOn && needsExport(item)))
    return `${formatClock(durationMs)} · ${size}`;
  const range = item.trim ?? fullRange(durationMs);
  return `${formatClock(rangeLengthMs(range))} · ≈${formatSize(estimatedBytes(sizeBytes, range, durationMs))}`;
}
