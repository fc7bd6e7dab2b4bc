import { nameOf } from "@/lib/errors";
import { systemTimers } from "./timers";

/** "downloaded" stands in for a share sheet that the browser lacks or refuses. */
export type ShareOutcome = "shared" | "dismissed" | "downloaded" | "failed";

// The browser reads the address only when the download starts, which may wait for a question to the person.
const DOWNLOAD_ADDRESS_LIFE_MS = 60_000;

/** An app on an iPhone's Home Screen has no downloads: the file fills the app without a way back, or nothing happens. */
const lacksDownloads = () => (navigator as { standalone?: boolean }).standalone === true;

function download(file: File): "downloaded" | "failed" {
  try {
    const link = document.createElement("a");
    link.href = URL.createObjectURL(file);
    link.download = file.name;
    link.click();
    systemTimers.after(DOWNLOAD_ADDRESS_LIFE_MS, () => URL.revokeObjectURL(link.href));
    return "downloaded";
  } catch {
    return "failed";
  }
}

async function shareOrDownload(data: ShareData, file: File): Promise<ShareOutcome> {
  try {
    if (navigator.canShare?.(data)) {
      await navigator.share(data);
      return "shared";
    }
  } catch (error) {
    const kind = nameOf(error);
    // The second kind is a press while the sheet of an earlier one is still coming up.
    if (kind === "AbortError" || kind === "InvalidStateError") return "dismissed";
    // The sheet is refused once the press is too long ago, and for kinds of files that the browser distrusts.
    if (kind !== "NotAllowedError" || lacksDownloads()) return "failed";
  }
  return download(file);
}

/** Opens the system's share sheet with the text, else downloads it under `fileName`. Call it inside the press. */
export function shareText(text: string, fileName = "Orvelline.txt"): Promise<ShareOutcome> {
  return shareOrDownload({ text }, new File([text], fileName, { type: "text/plain;charset=utf-8" }));
}

/** Opens the system's share sheet with the file, else downloads it. Never rejects. */
export function shareFile(file: File): Promise<ShareOutcome> {
  return shareOrDownload({ files: [file] }, file);
}

/** True when a share sheet would take the file, but the last press is too long ago to open it. */
export function sharingNeedsFreshTap(file: File): boolean {
  return navigator.canShare?.({ files: [file] }) === true && navigator.userActivation?.isActive === false;
}

/** Hands the file to the browser's downloads, or where an app has none, to the share sheet. Never rejects. */
export async function saveFile(file: File): Promise<ShareOutcome> {
  return lacksDownloads() ? shareFile(file) : download(file);
}

/** True when `saveFile` needs the share sheet, but the last press is too long ago to open it. */
export const savingNeedsFreshTap = (file: File): boolean => lacksDownloads() && sharingNeedsFreshTap(file);
