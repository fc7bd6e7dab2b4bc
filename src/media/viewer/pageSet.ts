import type { Asset } from "@/repositories/client";
import { type AssetOwner, type ConversationMedia, inPlaceOf, messageOfAsset } from "./host";

/** What the viewer pages through. It is never empty, and holds no asset twice. */
export interface PageSet {
  assets: readonly Asset[];
  /** The message of each, by asset id; none for attachments that aren't sent yet. */
  owner: ReadonlyMap<string, string> | undefined;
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

/** One file can be attached to several messages. The first stands for all. */
function once(assets: readonly Asset[]): readonly Asset[] {
  const met = new Set<string>();
  return assets.filter(({ id }) => !met.has(id) && met.add(id));
}

export function openPages(listed: readonly Asset[], assetId: string, owner: AssetOwner): PageSet {
  const assets = once(listed);
  const byAsset = typeof owner === "string" ? new Map(assets.map(({ id }) => [id, owner])) : owner;
  return { assets, owner: byAsset, index: assets.findIndex((asset) => asset.id === assetId), strip: false };
}

/**
 * The pages widened to all photos and videos of the conversation. The asset on screen stays there, and every
 * page that was shown keeps its message, so that nothing aimed at one message can hit another.
 */
export function widenPages(pages: PageSet, media: ConversationMedia): PageSet {
  const shown = new Map(pages.assets.map((asset) => [asset.id, asset]));
  const assets = once(media.assets.filter(isStripMedia)).map((asset) => shown.get(asset.id) ?? asset);
  const index = assets.findIndex((asset) => asset.id === assetOnScreen(pages).id);
  if (index < 0 || assets.length < 2) return pages;
  const owner = new Map(media.owners);
  for (const { id } of pages.assets) {
    const messageId = messageOfAsset(pages.owner, id);
    if (messageId !== undefined) owner.set(id, messageId);
  }
  return { assets, owner, index, strip: true };
}

/**
 * The pages when these are now the message's attachments: an edited copy, or the original that comes back, takes the
 * page of what it replaces. The page on screen stays, also if another message has one for the same file.
 */
export function withReplacements(pages: PageSet, messageId: string, attached: readonly Asset[]): PageSet {
  const { assets, index } = pages;
  const before = new Set(assets.map(({ id }) => id));
  const now = assets.map((page) => {
    const standing = inPlaceOf(page, attached);
    const replaced = standing && standing.id !== page.id && pages.owner?.get(page.id) === messageId;
    return replaced ? standing : page;
  });
  const onScreen = now[index] as Asset;
  const left = now.filter(
    (asset, place) =>
      asset === onScreen || (asset.id !== onScreen.id && (asset === assets[place] || !before.has(asset.id))),
  );
  const owner = new Map(pages.owner);
  for (const asset of attached) if (left.includes(asset)) owner.set(asset.id, messageId);
  return { ...pages, assets: left, owner, index: left.indexOf(onScreen) };
}

/** What is left when a message is deleted; null when nothing is. */
export function withoutMessage(pages: PageSet, messageId: string): PageSet | null {
  const assets = pages.assets.filter((asset) => messageOfAsset(pages.owner, asset.id) !== messageId);
  if (assets.length === 0) return null;
  const stillThere = assets.indexOf(assetOnScreen(pages));
  const index = stillThere >= 0 ? stillThere : Math.min(pages.index, assets.length - 1);
  return { assets, owner: pages.owner, index, strip: true };
}
