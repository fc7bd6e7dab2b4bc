import type { Asset } from "@/repositories/client";
import { type AssetOwner, type ConversationMedia, messageOfAsset } from "./host";

/** What the viewer pages through. It is never empty, and holds no asset twice. */
export interface PageSet {
  assets: readonly Asset[];
  owner: AssetOwner;
  /** The page on screen. */
  index: number;
  strip: boolean;
}

export const isStripMedia = (asset: Asset): boolean => asset.kind !== "file";

export const assetOnScreen = (pages: PageSet) => pages.assets[pages.index] as Asset;

/** The pages of the message that holds the asset, itself included. */
export function ofSameMessage({ assets, owner }: PageSet, asset: Asset): readonly Asset[] {
  const messageId = messageOfAsset(owner, asset.id);
  return assets.filter(({ id }) => messageOfAsset(owner, id) === messageId);
}

/** One file can be attached to several messages. */
const once = (assets: readonly Asset[]) => [...new Map(assets.map((asset) => [asset.id, asset])).values()];

export function openPages(listed: readonly Asset[], assetId: string, owner: AssetOwner): PageSet {
  const assets = once(listed);
  return { assets, owner, index: assets.findIndex((asset) => asset.id === assetId), strip: false };
}

/**
 * The pages widened to all photos and videos of the conversation. The asset on screen stays there, and every
 * page that was shown keeps its message, so that nothing aimed at one message can hit another.
 */
export function widenPages(pages: PageSet, media: ConversationMedia): PageSet {
  const assets = once(media.assets.filter(isStripMedia));
  const index = assets.findIndex((asset) => asset.id === assetOnScreen(pages).id);
  if (index < 0 || assets.length < 2) return pages;
  const owner = new Map(media.owners);
  for (const { id } of pages.assets) {
    const messageId = messageOfAsset(pages.owner, id);
    if (messageId !== undefined) owner.set(id, messageId);
  }
  return { assets, owner, index, strip: true };
}

/** What is left when a message is deleted; null when nothing is. */
export function withoutMessage(pages: PageSet, messageId: string): PageSet | null {
  const assets = pages.assets.filter((asset) => messageOfAsset(pages.owner, asset.id) !== messageId);
  if (assets.length === 0) return null;
  const stillThere = assets.indexOf(assetOnScreen(pages));
  const index = stillThere >= 0 ? stillThere : Math.min(pages.index, assets.length - 1);
  return { assets, owner: pages.owner, index, strip: true };
}
