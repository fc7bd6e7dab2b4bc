import { showBanner } from "@/design/banner/banners";
import { isPageAvailable, missingCode } from "@/platform/lazyCode";
import { currentAppLanguage } from "@/strings/language";
import { webStringsForLanguageTag } from "@/strings/web";
import { startAnew, wouldCutOffWork } from "../boot/unsentText";

const NOTICE_MS = 4000;

/** What was missing when somebody last tried again, or was told to. */
let retried: string | undefined;

const nameOf = (error: unknown) => String((error as Error).cause);

/** To call before a part is loaded once more. */
export function noteRetry(error: unknown): void {
  retried = nameOf(error);
}

/**
 * Loads the page anew if trying again hasn't helped and the server can be reached: Chromium up to 150 never asks again
 * for a module that once failed, as long as the page lives, and an update may have removed it. Says whether it does.
 */
export async function startAnewIfRetried(error: unknown): Promise<boolean> {
  if (nameOf(error) !== retried || wouldCutOffWork() || !(await isPageAvailable())) return false;
  void startAnew();
  return true;
}

/** Says over the screen, which stays as it is, when a part of it is missing. Returns a function that ends it. */
export const announceMissingParts = (): (() => void) =>
  missingCode.subscribe(async (error) => {
    if (await startAnewIfRetried(error)) return;
    // Whoever wants the part asks for it again.
    noteRetry(error);
    const { partNotLoaded } = webStringsForLanguageTag(currentAppLanguage().tag);
    showBanner({ topic: "missing-part", text: partNotLoaded, numberOfLines: 3, lifetimeMs: NOTICE_MS });
  });
