import type { Asset, ConversationAsset } from "@/repositories/client";
import { countText } from "@/strings/counts";
import type { StringTable } from "@/strings/table";

const TAB_OF_KIND = { image: "photos", gif: "photos", video: "videos", file: "docs" } as const;

export type AssetTab = "photos" | "videos" | "docs";

/** The items by the tab that shows them, each in the order given. */
export function itemsByTab(items: readonly ConversationAsset[]): Record<AssetTab, ConversationAsset[]> {
  const tabs: Record<AssetTab, ConversationAsset[]> = { photos: [], videos: [], docs: [] };
  for (const item of items) tabs[TAB_OF_KIND[item.asset.kind]].push(item);
  return tabs;
}

/** Such as "3 photos · 1 video"; empty without items. */
export function galleryDetail(items: readonly ConversationAsset[], strings: StringTable): string {
  const { photos, videos, docs } = itemsByTab(items);
  const counts = [
    ["photos", photos.length],
    ["videos", videos.length],
    ["documents", docs.length],
  ] as const;
  return counts
    .filter(([, count]) => count > 0)
    .map(([key, count]) => countText(strings, key, count))
    .join(" · ");
}

export const isStillImage = (asset: Asset) => asset.kind === "image" && asset.mimeType !== "image/gif";

/** The side of a tile, for three of them in a row of the page's card. */
export const galleryTileSide = (pageWidth: number) => Math.max(0, Math.floor((pageWidth - 40 - 16 - 8) / 3));
