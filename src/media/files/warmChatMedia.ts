import { extractLinks } from "@/domain";
import { readIntegrationEnabled, readLinkPreviewHidden } from "@/message/integrations";
import { prefetchImage } from "@/platform/images";
import type { Asset } from "@/repositories/client";
import { loadLinkPicture } from "../links/linkPictures";
import { cachedLinkPreview } from "../links/linkPreviewCache";
import { MAX_MEDIA_TILES } from "../tiles/mediaGrid";
import { assetUri } from "./assetFiles";
import { choosePicture } from "./pictureChoice";
import { thumbnailWanted } from "./thumbnails";

const NEWEST_ITEMS = 10;
const MAX_PICTURES = 12;

interface ShownMessage {
  id: string;
  text: string | null;
  assets?: readonly Asset[];
}

/** Only of a preview that is known already and will be drawn. */
function linkPictureOf({ id, text }: ShownMessage): string | null {
  const link = readIntegrationEnabled("linkPreviews") && extractLinks(text)[0];
  return link && !readLinkPreviewHidden(id) ? (cachedLinkPreview(link.url)?.image ?? null) : null;
}

/** Not a large photo itself: its thumbnail is made when the tile is drawn. */
async function tilePicture(photo: Asset): Promise<string | null> {
  const uri = await choosePicture(photo);
  return thumbnailWanted(photo) && uri === assetUri(photo) ? null : uri;
}

/** Looks up and loads the pictures that a conversation will show first. The items are in timeline order. */
export async function warmChatMedia(items: readonly { message: ShownMessage }[]): Promise<void> {
  const loads = new Map<string, (address: string) => unknown>();
  for (const { message } of items.slice(-NEWEST_ITEMS)) {
    const media = (message.assets ?? []).filter(({ kind }) => kind !== "file");
    for (const asset of media.slice(0, MAX_MEDIA_TILES)) {
      const uri = asset.kind === "image" && loads.size < MAX_PICTURES && (await tilePicture(asset));
      if (uri) loads.set(uri, prefetchImage);
    }
    const linked = loads.size < MAX_PICTURES && linkPictureOf(message);
    if (linked) loads.set(linked, loadLinkPicture);
  }
  for (const [address, load] of loads) load(address);
}
