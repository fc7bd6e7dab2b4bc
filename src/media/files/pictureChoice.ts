import { MAX_DRAWN_PIXELS, measureImage } from "@/platform/files/measureMedia";
import { readFile } from "@/platform/files/pageFiles";
import type { Asset } from "@/repositories/client";
import { assetUri, checkedAssetUri, type StoredAsset } from "./assetFiles";
import { storedThumbUri, thumbnailWanted } from "./thumbnails";

/** A photo or a GIF. Of a quoted picture and of an avatar only the key is known. */
export type StoredPicture = StoredAsset & Partial<Pick<Asset, "kind" | "width" | "height">>;

/** By storage key: the thumbnails that were found, and the pixels of payloads that had to be measured. */
const thumbUris = new Map<string, string>();
const measuredPixels = new Map<string, number>();

function mayHaveThumbnail({ kind, width = null, height = null }: StoredPicture): boolean {
  return kind === undefined || thumbnailWanted({ kind, width, height });
}

/** Nothing while its size is unknown; null when it is missing or too large to be drawn. */
function drawablePayload(picture: StoredPicture): string | null | undefined {
  const pixels = (picture.width ?? 0) * (picture.height ?? 0) || measuredPixels.get(picture.storageKey);
  if (pixels === undefined) return undefined;
  return pixels > MAX_DRAWN_PIXELS ? null : assetUri(picture);
}

/** What `choosePicture` would answer, if that is known without a look at the disk. */
export function peekPicture(picture: StoredPicture): string | null | undefined {
  if (!mayHaveThumbnail(picture)) return drawablePayload(picture);
  // A picture that was measured had no thumbnail, and gets none by its key alone.
  return thumbUris.get(picture.storageKey) ?? (picture.kind ? undefined : drawablePayload(picture));
}

/** The payload's address, after its size has been checked; null when it can't be drawn. */
export async function choosePayload(picture: StoredPicture): Promise<string | null> {
  if (drawablePayload(picture) === undefined) {
    const uri = await checkedAssetUri(picture);
    const file = uri && (await readFile(uri));
    const size = file ? await measureImage(file) : null;
    // What gave no size can't be drawn, or may still turn out huge.
    if (size) measuredPixels.set(picture.storageKey, size.width * size.height || Number.POSITIVE_INFINITY);
  }
  return drawablePayload(picture) ?? null;
}

/** The file to draw a picture small from: its thumbnail, else its payload. Never rejects. */
export async function choosePicture(picture: StoredPicture): Promise<string | null> {
  const { storageKey } = picture;
  const thumb = mayHaveThumbnail(picture) && (thumbUris.get(storageKey) ?? (await storedThumbUri(picture)));
  if (!thumb) return choosePayload(picture);
  thumbUris.set(storageKey, thumb);
  return thumb;
}
