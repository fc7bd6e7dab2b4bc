import { nameOf } from "@/lib/errors";
import { systemTimers } from "./timers";

/** "downloaded" stands in for a share sheet that the browser lacks or refuses. */
export type ShareOutcome = "shared" | "dismissed" | "downloaded" | "failed";

// The browser reads the address only when the download starts, which may wait for a question to the person.
const DOWNLOAD_ADDRESS_LIFE_MS = 60_000;

/** Hands the file to the browser's downloads. */
export function downloadFile(file: File): void {
  const link = document.createElement("a");
  link.href = URL.createObjectURL(file);
  link.download = file.name;
  link.click();
  systemTimers.after(DOWNLOAD_ADDRESS_LIFE_MS, () => URL.revokeObjectURL(link.href));
}

async function shareOrDownload(data: ShareData, file: File): Promise<ShareOutcome> {
  try {
    if (navigator.canShare?.(data)) {
      await navigator.share(data);
      return "shared";
    }
  } catch (error) {
    const kind = nameOf(error);
    if (kind === "AbortError") return "dismissed";
    // The sheet is refused once the press is too long ago, and for kinds of files that the browser distrusts.
    if (kind !== "NotAllowedError") return "failed";
  }
  try {
    downloadFile(file);
    return "downloaded";
  } catch {
    return "failed";
  }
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
