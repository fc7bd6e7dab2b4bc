import { extractLinks } from "@/domain";
import { readIntegrationEnabled, readLinkPreviewHidden } from "@/message/integrations";
import { prefetchImage } from "@/platform/images";
import type { Asset } from "@/repositories/client";
import { loadLinkPicture } from "../links/linkPictures";
import { cachedLinkPreview } from "../links/linkPreviewCache";
import { choosePicture } from "./pictureChoice";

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

/** Looks up and loads the pictures that a conversation will show first. The items are in timeline order. */
export async function warmChatMedia(items: readonly { message: ShownMessage }[]): Promise<void> {
  const loads = new Map<string, (address: string) => unknown>();
  for (const { message } of items.slice(-NEWEST_ITEMS)) {
    for (const asset of message.assets ?? []) {
      const uri = asset.kind === "image" && loads.size < MAX_PICTURES && (await choosePicture(asset));
      if (uri) loads.set(uri, prefetchImage);
    }
    const linked = loads.size < MAX_PICTURES && linkPictureOf(message);
    if (linked) loads.set(linked, loadLinkPicture);
  }
  for (const [address, load] of loads) load(address);
}
