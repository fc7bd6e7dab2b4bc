import { measureImage, measureVideo } from "@/platform/files/measureMedia";
import { holdFile, releaseFile } from "@/platform/files/pageFiles";
import type { PickedMedia } from "./importOutcome";
import type { ChosenMedia } from "./mediaImport";
import { MAX_MEDIA_BYTES, mediaMimeType } from "./mediaValidation";

/** A file that the import is going to refuse is never handed to a decoder. */
async function measure(content: Blob, mimeType: string | null) {
  if (!mimeType || content.size > MAX_MEDIA_BYTES) return { width: 0, height: 0 };
  const typed = content.slice(0, content.size, mimeType);
  return mimeType.startsWith("video/") ? measureVideo(typed) : measureImage(typed);
}

/** Measures a photo or video and holds it under an address, which lasts until `releaseFile`. */
export async function pickedMediaOf(content: Blob, name: string): Promise<PickedMedia> {
  const uri = holdFile(content, name);
  const mimeType = mediaMimeType(uri, content.type);
  const measured = await measure(content, mimeType);
  return { uri, fileName: name, mimeType: mimeType ?? content.type, fileSize: content.size, ...measured };
}

/** The same once its turn comes, for an import, which lets go of the address by itself. */
export const chosenMedia = (content: Blob, name: string): ChosenMedia => ({
  name,
  async resolve() {
    const picked = await pickedMediaOf(content, name);
    return { ...picked, release: () => releaseFile(picked.uri) };
  },
});
