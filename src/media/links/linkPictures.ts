import { createBlobUrl } from "@/platform/files/blobUrl";
import { MAX_DRAWN_PIXELS, measureImage } from "@/platform/files/measureMedia";
import { readWebPicture } from "@/platform/webPages";

const MAX_KEPT_BYTES = 24_000_000;

export interface LinkPicture {
  /** What an `<img>` shows it by. */
  url: string;
  width: number;
  bytes: number;
}

/** By web address, in the order of their last use. Null: the last try gave nothing to draw. */
const kept = new Map<string, LinkPicture | null>();
const inFlight = new Map<string, Promise<LinkPicture | null>>();

export const linkPictureBytes = (): number =>
  [...kept.values()].reduce((sum, picture) => sum + (picture?.bytes ?? 0), 0);

/** An `<img>` that has loaded the picture goes on showing it. */
function forget(address: string): void {
  const picture = kept.get(address);
  if (picture) URL.revokeObjectURL(picture.url);
  kept.delete(address);
}

function keep(address: string, picture: LinkPicture | null): LinkPicture | null {
  kept.delete(address);
  kept.set(address, picture);
  for (const oldest of kept.keys()) {
    if (linkPictureBytes() <= MAX_KEPT_BYTES) break;
    forget(oldest);
  }
  return picture;
}

async function fetchChecked(address: string): Promise<LinkPicture | null> {
  const blob = await readWebPicture(address);
  if (!blob) return null;
  const { width, height } = await measureImage(blob);
  const drawable = width > 0 && width * height <= MAX_DRAWN_PIXELS;
  return drawable ? { url: createBlobUrl(blob), width, bytes: blob.size } : null;
}

/** What the last load of the address gave, if there was one. */
export const peekLinkPicture = (address: string): LinkPicture | null | undefined => kept.get(address);

/** A preview's picture, once its size is known to be safe. One that failed is tried again. Never rejects. */
export function loadLinkPicture(address: string): Promise<LinkPicture | null> {
  const known = kept.get(address);
  if (known) return Promise.resolve(keep(address, known));
  const load =
    inFlight.get(address) ??
    fetchChecked(address)
      .then((picture) => keep(address, picture))
      .finally(() => inFlight.delete(address));
  inFlight.set(address, load);
  return load;
}

export function clearLinkPictures(): void {
  for (const address of kept.keys()) forget(address);
}
