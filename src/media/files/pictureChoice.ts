import { MAX_DRAWN_PIXELS, measureImage, type PixelSize } from "@/platform/files/measureMedia";
import { holdFile, readFile, releaseFile } from "@/platform/files/pageFiles";
import { prefetchImage } from "@/platform/images";
import type { Asset } from "@/repositories/client";
import { assetUri, checkedAssetUri, type StoredAsset } from "./assetFiles";
import {
  awaitAssetThumbnail,
  requestAssetThumbnail,
  storedThumbUri,
  type ThumbnailAsker,
  type ThumbnailSource,
  thumbnailFailed,
  thumbnailWanted,
} from "./thumbnails";

/** A photo or a GIF. Of a quoted picture and of an avatar only the key is known. */
export type StoredPicture = StoredAsset & Partial<Pick<Asset, "kind" | "width" | "height">>;

/** By storage key: the files that pictures were drawn from, and how large the payloads are. */
const chosenUris = new Map<string, string>();
const payloadSizes = new Map<string, PixelSize>();
/** The thumbnails that were made since the app was opened. */
const newThumbUris = new Set<string>();
/** By storage key: what the tray shows of new photos until these have thumbnails. */
const trayPictures = new Map<string, Promise<string | null>>();

function sizeOf({ storageKey, width, height }: StoredPicture): PixelSize | undefined {
  return width && height ? { width, height } : payloadSizes.get(storageKey);
}

/** What a thumbnail can be made of; null for a picture that needs or gets none, or whose size is unknown yet. */
export function largePhoto(picture: StoredPicture): ThumbnailSource | null {
  const { storageKey, kind = "image" } = picture;
  const photo = { storageKey, kind, width: null, height: null, ...sizeOf(picture) };
  return thumbnailWanted(photo) && !thumbnailFailed(photo) ? photo : null;
}

const mayHaveThumbnail = (picture: StoredPicture) =>
  picture.kind === undefined || largePhoto(picture) !== null;

/** Nothing while its size is unknown; null when it is missing or too large to be drawn. */
function drawablePayload(picture: StoredPicture): string | null | undefined {
  const size = sizeOf(picture);
  // What gave no size can't be drawn, or may still turn out huge.
  const pixels = size && (size.width * size.height || Number.POSITIVE_INFINITY);
  if (pixels === undefined) return undefined;
  return pixels > MAX_DRAWN_PIXELS ? null : assetUri(picture);
}

/** What `choosePicture` would answer, if that is known without a look at the disk. */
export function peekPicture(picture: StoredPicture): string | null | undefined {
  return mayHaveThumbnail(picture) ? chosenUris.get(picture.storageKey) : drawablePayload(picture);
}

/** The payload's address, after its size has been checked; null when it can't be drawn. */
export async function choosePayload(picture: StoredPicture): Promise<string | null> {
  if (drawablePayload(picture) === undefined) {
    const uri = await checkedAssetUri(picture);
    const file = uri && (await readFile(uri));
    if (file) payloadSizes.set(picture.storageKey, await measureImage(file));
  }
  return drawablePayload(picture) ?? null;
}

/**
 * The file to draw a picture small from: its thumbnail, else its payload. What was chosen once is chosen again
 * until a thumbnail is made: a photo that the tray has shown isn't looked up anew for its message. Never rejects.
 */
export async function choosePicture(picture: StoredPicture): Promise<string | null> {
  const known = peekPicture(picture);
  if (known !== undefined) return known;
  const thumb = mayHaveThumbnail(picture) ? await storedThumbUri(picture) : null;
  const uri = thumb ?? (await choosePayload(picture));
  const size = sizeOf(picture);
  // A quote of the picture knows only its key.
  if (size) payloadSizes.set(picture.storageKey, size);
  if (uri) chosenUris.set(picture.storageKey, uri);
  return uri;
}

/**
 * Makes the missing thumbnail and loads it, for the next time that the picture is drawn. Unless somebody waits for
 * it, it may be left for later.
 */
export async function prepareThumbnail(
  picture: ThumbnailSource,
  asker: ThumbnailAsker | null,
): Promise<string | null> {
  const thumb = await (asker ? awaitAssetThumbnail(picture, asker) : requestAssetThumbnail(picture));
  if (!thumb) return null;
  chosenUris.set(picture.storageKey, thumb);
  newThumbUris.add(thumb);
  // Or the tile would be empty for a moment between the tray's picture and this one.
  await prefetchImage(thumb);
  return thumb;
}

/**
 * Has the tray show a photo by a picture that was begun before the photo was stored, and makes its thumbnail once
 * there is nothing more urgent. What shows the picture by then goes on showing it.
 */
export async function showInTray(
  photo: ThumbnailSource,
  drawn: Promise<Blob | null>,
  nothingUrgent: Promise<unknown>,
): Promise<void> {
  const { storageKey } = photo;
  const held = drawn.then((jpeg) => jpeg && holdFile(jpeg, "tray.jpg"));
  trayPictures.set(storageKey, held);
  const uri = await held;
  await nothingUrgent;
  if (uri) await prepareThumbnail(photo, { queue: "tray", isAwaited: () => true });
  if (trayPictures.get(storageKey) === held) trayPictures.delete(storageKey);
  if (uri) releaseFile(uri);
}

/** What `showInTray` was given for the photo, once it is drawn. */
export const trayPicture = async (storageKey: string): Promise<string | null> =>
  (await trayPictures.get(storageKey)) ?? null;

/**
 * Whether the browser must decode the picture before it draws the first frame that holds it. That goes for the new
 * thumbnail of a photo: the tray has just shown that photo, and its message would rise with an empty tile.
 */
export const decodesAtOnce = (uri: string): boolean => newThumbUris.has(uri);
