import { fileUri } from "@/platform/files/addresses";
import { MAX_DRAWN_PIXELS, type PixelSize } from "@/platform/files/measureMedia";
import { fileSystem, holdFile, readFile } from "@/platform/files/pageFiles";
import { resizeToJpeg } from "@/platform/files/resizeImage";
import type { Asset } from "@/repositories/client";
import type { StoredAsset } from "./assetFiles";
import { directoryOfKey, PAYLOAD } from "./assetPaths";
import { createJobChain } from "./jobChain";
import { createSightQueue } from "./sightQueue";

export const THUMB_EDGE = 1280;
export const THUMB_MIN_SOURCE_EDGE = 1600;
/** Enough for a tile. A phone's photo is decoded at an eighth of its size for it, in half the time of a thumbnail. */
const TRAY_EDGE = 480;

const THUMB = "thumb.jpg";
const PARTIAL = "thumb.partial";
const QUALITY = 0.82;
const MAX_REQUESTS = 6;

export type ThumbnailSource = Pick<Asset, "kind" | "width" | "height" | "storageKey">;
export type ThumbnailQueue = "page" | "face" | "tray";

export interface ThumbnailAsker {
  queue: ThumbnailQueue;
  isAwaited(): boolean;
  /** Matters to faces, of which those in sight come first. */
  isInSight?(): boolean;
}

const TRAY_AT_ONCE = 4;
const FACES_AT_ONCE = 2;

const jobs = createJobChain<string>(TRAY_AT_ONCE);
/** The tray's photos are few, and somebody looks at them. The viewer's are made one at a time. */
const calmJobs = createJobChain<string>();
let pixelsAtWork = 0;
let waiting: (() => void)[] = [];
/** Each asker has a place of its own, by the function that tells whether it still waits. */
const patientAskers = { page: createJobChain<string>(), tray: createJobChain<string>(TRAY_AT_ONCE) };
const faces = createSightQueue(FACES_AT_ONCE);
const failedKeys = new Set<string>();

/** Whether one can't be made, as far as is known. */
export const thumbnailFailed = ({ storageKey }: StoredAsset): boolean => failedKeys.has(storageKey);

export function thumbnailWanted({ kind, width, height }: Omit<ThumbnailSource, "storageKey">): boolean {
  if (kind !== "image" || !width || !height) return false;
  return Math.max(width, height) >= THUMB_MIN_SOURCE_EDGE && width * height <= MAX_DRAWN_PIXELS;
}

/** The thumbnail in the asset's directory, whatever the asset is; null when it is missing or empty. */
export async function storedThumbUri({ storageKey }: StoredAsset): Promise<string | null> {
  const directory = directoryOfKey(storageKey);
  const uri = directory && fileUri(directory, THUMB);
  return uri && (await readFile(uri))?.size ? uri : null;
}

export async function assetThumbUri(asset: ThumbnailSource): Promise<string | null> {
  return thumbnailWanted(asset) ? storedThumbUri(asset) : null;
}

/** Together they may take as much memory as the largest photo. */
async function withMemory<Result>(pixels: number, work: () => Promise<Result>): Promise<Result> {
  while (pixelsAtWork > 0 && pixelsAtWork + pixels > MAX_DRAWN_PIXELS)
    await new Promise<void>((resolve) => waiting.push(resolve));
  pixelsAtWork += pixels;
  try {
    return await work();
  } finally {
    pixelsAtWork -= pixels;
    const woken = waiting;
    waiting = [];
    for (const wake of woken) wake();
  }
}

const drawSmall = (payload: Blob, { width, height }: PixelSize, longSide: number): Promise<Blob> =>
  withMemory(width * height, () => resizeToJpeg(payload, { width, height }, longSide, QUALITY));

/** A photo for its tile in the tray, whether or not it is stored; null where it needs no thumbnail. */
export async function drawTrayPicture(
  payload: Blob,
  { kind, width, height }: Omit<ThumbnailSource, "storageKey">,
): Promise<Blob | null> {
  if (!width || !height || !thumbnailWanted({ kind, width, height })) return null;
  // The tile shows the middle of a panorama, as high as any other photo.
  const ratio = Math.max(width / height, height / width);
  const longSide = Math.min(Math.max(TRAY_EDGE, (TRAY_EDGE / 2) * ratio), THUMB_EDGE);
  const jpeg = await drawSmall(payload, { width, height }, longSide);
  return jpeg.size > 0 ? jpeg : null;
}

async function makeThumbnail(asset: ThumbnailSource): Promise<string | null> {
  const directory = directoryOfKey(asset.storageKey);
  if (!directory) return null;
  const at = (name: string) => fileUri(directory, name);
  const payload = await readFile(at(PAYLOAD));
  if (!payload) return null;
  const made = await storedThumbUri(asset);
  if (made) return made;
  const size = { width: asset.width ?? 0, height: asset.height ?? 0 };
  const jpeg = await drawSmall(payload, size, THUMB_EDGE);
  return fileSystem.withLock(asset.storageKey, async () => {
    // Writing into an asset that was removed meanwhile would leave a directory without a receipt.
    if (jpeg.size === 0 || !(await fileSystem.exists(at(PAYLOAD)))) return null;
    try {
      await fileSystem.write(at(PARTIAL), jpeg);
      await fileSystem.move(at(PARTIAL), at(THUMB));
      return at(THUMB);
    } catch {
      await fileSystem.remove(at(PARTIAL));
      // The disk is full. The photo itself would take a thousand times the memory.
      return holdFile(jpeg, THUMB);
    }
  });
}

/** Finds or makes the thumbnail. Never rejects; what failed once isn't tried again. */
export async function ensureAssetThumbnail(asset: ThumbnailSource): Promise<string | null> {
  if (!thumbnailWanted(asset) || failedKeys.has(asset.storageKey)) return null;
  const uri = await jobs.run(asset.storageKey, () => makeThumbnail(asset));
  if (!uri) failedKeys.add(asset.storageKey);
  return uri;
}

const ensureCalmly = (asset: ThumbnailSource) =>
  calmJobs.run(asset.storageKey, () => ensureAssetThumbnail(asset));

/** Dropped when enough are waiting: a fling through the timeline asks for many that nobody looks at. */
export async function requestAssetThumbnail(asset: ThumbnailSource): Promise<string | null> {
  return calmJobs.length() < MAX_REQUESTS ? ensureCalmly(asset) : null;
}

/** Never dropped while it is awaited. Waits behind its like, so that `requestAssetThumbnail` is answered before them. */
export async function awaitAssetThumbnail(
  asset: ThumbnailSource,
  { queue, isAwaited, isInSight = () => true }: ThumbnailAsker,
): Promise<string | null> {
  const ask = async (ensure = ensureAssetThumbnail) => (isAwaited() ? ensure(asset) : null);
  if (queue === "face") return faces.run(isInSight, () => ask());
  return patientAskers[queue].run(isAwaited, () => ask(queue === "page" ? ensureCalmly : undefined));
}
