import type { Asset } from "@/repositories/client";
import { inPlaceOf } from "./host";

/** What the viewer pages through. It is never empty, and holds no file twice. */
export interface PageSet {
  assets: readonly Asset[];
  /** The page on screen. */
  index: number;
  strip: boolean;
}

export const isStripMedia = (asset: Asset): boolean => asset.kind !== "file";

export const assetOnScreen = (pages: PageSet) => pages.assets[pages.index] as Asset;

/** One file can be attached to several messages. It has a page for that of the page on screen, else for the first one. */
function pagesOf(listed: readonly Asset[], onScreen: Asset, strip: boolean): PageSet {
  const isBeside = ({ messageId }: Asset) => messageId === onScreen.messageId;
  const met = new Set(listed.filter(isBeside).map(({ id }) => id));
  const assets = listed.filter((asset) => isBeside(asset) || (!met.has(asset.id) && met.add(asset.id)));
  return { assets, index: assets.indexOf(onScreen), strip };
}

export const openPages = (listed: readonly Asset[], assetId: string): PageSet =>
  pagesOf(listed, listed.find(({ id }) => id === assetId) as Asset, false);

/**
 * The pages widened to all photos and videos of the conversation. The one on screen stays there, and with its message,
 * so that nothing aimed at that can hit another. A video that floated out of the tray may have got one meanwhile.
 */
export function widenPages(pages: PageSet, attached: readonly Asset[]): PageSet {
  const shown = assetOnScreen(pages);
  const media = attached.filter(isStripMedia);
  const standing = shown.messageId ? inPlaceOf(shown, media) : media.find(({ id }) => id === shown.id);
  if (!standing) return pages;
  const wide = pagesOf(media, standing, true);
  return wide.assets.length > 1 ? wide : { ...pages, assets: pages.assets.with(pages.index, standing) };
}

/**
 * The pages when a message has these attachments now: an edited copy, or the original that comes back, takes the page of
 * what it replaces.
 */
export function withReplacements({ assets, index, strip }: PageSet, attached: readonly Asset[]): PageSet {
  const now = assets.map((page) => inPlaceOf(page, attached) ?? page);
  return pagesOf(now, now[index] as Asset, strip);
}

/** What is left when a message is deleted; null when nothing is. */
export function withoutMessage(pages: PageSet, messageId: string): PageSet | null {
  const assets = pages.assets.filter((asset) => asset.messageId !== messageId);
  if (assets.length === 0) return null;
  const stillThere = assets.indexOf(assetOnScreen(pages));
  const index = stillThere >= 0 ? stillThere : Math.min(pages.index, assets.length - 1);
  return { assets, index, strip: true };
}
