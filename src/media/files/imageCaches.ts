import { clearObjectUrls } from "@/platform/files/objectUrls";
import { clearLinkPictures, linkPictureBytes } from "../links/linkPictures";
import { clearPosters, posterBytes } from "./videoPosters";

/** What pictures take in memory. An object URL only points at a stored file, and counts for nothing. */
export const imageCacheBytes = (): number => posterBytes() + linkPictureBytes();

/** What is on the screen stays, and so does every file. */
export function clearImageCaches(): void {
  clearPosters();
  clearLinkPictures();
  clearObjectUrls();
}
