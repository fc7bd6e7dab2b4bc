import { showBanner } from "@/design/banner/banners";
import { copyTextToClipboard } from "@/design/clipboard";
import { showAlert } from "@/platform/alert";
import { currentAppLanguage } from "@/strings/language";
import { copyingTexts } from "@/strings/web/copying";

/** How long a copy is confirmed. */
export const COPIED_MS = 1600;

export function showCopied(): void {
  showBanner({
    topic: "copied",
    text: currentAppLanguage().strings.copied,
    icon: "check",
    lifetimeMs: COPIED_MS,
  });
}

/** Copies the text and then confirms it, or reports that the browser refused. Call it inside the press. */
export async function copyAndConfirm(text: string, confirm: () => void): Promise<void> {
  if (await copyTextToClipboard(text)) confirm();
  else showAlert(copyingTexts(currentAppLanguage().tag).refused);
}
