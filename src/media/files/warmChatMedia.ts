import { prefetchImage } from "@/platform/images";
import type { Asset } from "@/repositories/client";
import { choosePicture } from "./pictureChoice";

const NEWEST_ITEMS = 10;
const MAX_PICTURES = 12;

/** Looks up and loads the photos that a conversation will show first. The items are in timeline order. */
export async function warmChatMedia(
  items: readonly { message: { assets?: readonly Asset[] } }[],
): Promise<void> {
  const photos = items
    .slice(-NEWEST_ITEMS)
    .flatMap(({ message }) => message.assets ?? [])
    .filter(({ kind }) => kind === "image");
  const found = new Set<string>();
  for (const photo of photos) {
    const uri = await choosePicture(photo);
    if (uri && found.add(uri).size === MAX_PICTURES) break;
  }
  for (const uri of found) prefetchImage(uri);
}
