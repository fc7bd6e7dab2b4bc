import { showAlert } from "@/platform/alert";
import { seemsOutOfRoom } from "@/platform/storage/fullDisk";
import { PartlyDeletedError } from "@/repositories/client";
import { currentAppLanguage } from "@/strings/language";

/** Few will ever need these texts, so they are loaded only now. */
function ownAdvice(error: unknown): Promise<string> | null {
  const { tag } = currentAppLanguage();
  if (error instanceof PartlyDeletedError)
    return import("@/strings/web/deletion").then(({ deletionTexts }) => deletionTexts(tag).partlyDeleted);
  if (seemsOutOfRoom(error))
    return import("@/strings/web/fullDisk").then(({ fullDiskTexts }) => fullDiskTexts(tag).makeRoom);
  return null;
}

/** Says what has failed, and then `advice`, unless only a part was deleted or the disk was full. */
export async function alertFailure(error: unknown, title: string, advice?: string): Promise<void> {
  const own = ownAdvice(error);
  showAlert(title, own ? await own.catch(() => advice) : advice);
}
