import { showAlert } from "@/platform/alert";
import { seemsOutOfRoom } from "@/platform/storage/fullDisk";
import { currentAppLanguage } from "@/strings/language";

/** Says what has failed, and then `advice`, or to make room if the disk was full. */
export async function alertFailure(error: unknown, title: string, advice?: string): Promise<void> {
  // Loaded only now, since few will ever need the text.
  const texts = seemsOutOfRoom(error) ? await import("@/strings/web/fullDisk").catch(() => null) : null;
  showAlert(title, texts?.fullDiskTexts(currentAppLanguage().tag).makeRoom ?? advice);
}
