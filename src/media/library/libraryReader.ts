import type { IsCurrent } from "@/lib/generation";
import type { PermissionAnswer } from "@/platform/capture/permission";
import type { PickedMedia } from "../import/importOutcome";

export const PHOTO_PAGE_SIZE = 24;
/** Older items are reached only through the system's picker. */
export const PHOTO_RECENT_LIMIT = 2000;

export interface PhotoLibraryItem {
  id: string;
  filename: string;
  mediaType: "image" | "video";
}

export type PhotoLibraryAccess =
  | { status: "unavailable" }
  | { status: "stale" }
  | { status: "allowed"; limited: boolean }
  | { status: "denied"; canAskAgain: boolean };

export interface PhotoLibraryPage {
  assets: PhotoLibraryItem[];
  more: boolean;
}

/** What speaks to the device. Its failures reach the caller. */
export interface PhotoLibrarySource {
  available(): boolean;
  permission(request: boolean): Promise<PermissionAnswer>;
  subscribe(listener: () => void): () => void;
  /** Looks anew at what there is, which may take long. */
  list(): Promise<void>;
  /** Newest first, from what was listed last; nothing before that. */
  page(offset: number, count: number): Promise<PhotoLibraryItem[]>;
  /** Whether the item was still there when the library was last listed. */
  has(item: PhotoLibraryItem): boolean;
  file(item: PhotoLibraryItem): Promise<Blob>;
  resolve(item: PhotoLibraryItem): Promise<PickedMedia>;
}

export type PhotoLibrary = ReturnType<typeof createPhotoLibrary>;

export function createPhotoLibrary({ available, permission, page, ...passed }: PhotoLibrarySource) {
  return {
    ...passed,

    /** `ask` allows the browser's question, if it can still be asked. */
    async open(ask: boolean, isCurrent: IsCurrent): Promise<PhotoLibraryAccess> {
      if (!available()) return { status: "unavailable" };
      const standing = await permission(false);
      const asks = ask && !standing.granted && !standing.limited && standing.canAskAgain;
      const { granted, limited = false, canAskAgain } = asks ? await permission(true) : standing;
      if (!isCurrent()) return { status: "stale" };
      return granted || limited ? { status: "allowed", limited } : { status: "denied", canAskAgain };
    },

    async page(offset: number): Promise<PhotoLibraryPage> {
      if (!Number.isSafeInteger(offset) || offset < 0 || offset >= PHOTO_RECENT_LIMIT) {
        return { assets: [], more: false };
      }
      const count = Math.min(PHOTO_PAGE_SIZE, PHOTO_RECENT_LIMIT - offset);
      const assets = (await page(offset, count)).slice(0, count);
      return { assets, more: assets.length === count && offset + count < PHOTO_RECENT_LIMIT };
    },
  };
}
