import type { Asset, ConversationAsset } from "@/repositories/client";
import type { StringTable } from "@/strings/table";
import { infoTexts } from "@/strings/web/info";

const TAB_OF_KIND = { image: "photos", gif: "photos", video: "videos", file: "docs" } as const;

export type AssetTab = "photos" | "videos" | "docs";

/** The items by the tab that shows them, each in the order given. */
export function itemsByTab(items: readonly ConversationAsset[]): Record<AssetTab, ConversationAsset[]> {
  const tabs: Record<AssetTab, ConversationAsset[]> = { photos: [], videos: [], docs: [] };
  for (const item of items) tabs[TAB_OF_KIND[item.asset.kind]].push(item);
  return tabs;
}

/** Such as "3 photos · 1 video"; empty without items. */
export function galleryDetail(
  items: readonly ConversationAsset[],
  strings: StringTable,
  tag: string,
): string {
  const { photos, videos, docs } = itemsByTab(items);
  const counts = [
    [photos.length, strings.attachmentImage, strings.galleryPhotos],
    [videos.length, strings.attachmentVideo, strings.galleryVideos],
    [docs.length, infoTexts(tag).galleryDoc, strings.galleryDocs],
  ] as const;
  return counts
    .filter(([count]) => count > 0)
    .map(([count, one, many]) => `${count} ${(count === 1 ? one : many).toLocaleLowerCase(tag)}`)
    .join(" · ");
}

export const isStillImage = (asset: Asset) => asset.kind === "image" && asset.mimeType !== "image/gif";

/** The side of a tile, for three of them in a row of the page's card. */
export const galleryTileSide = (pageWidth: number) => Math.max(0, Math.floor((pageWidth - 40 - 16 - 8) / 3));
