import { mediaMimeType } from "@/media/import/mediaValidation";
import type { ScanPage } from "@/media/tray/keptPages";
import { pickFiles } from "@/platform/files/pickers";

export const SCAN_MAX_PAGES = 10;

export type ScanOutcome = { status: "pages"; pages: ScanPage[] } | { status: "canceled" | "failed" };

export const scanPage = (picture: Blob, number: number, extension = "jpg"): ScanPage => ({
  id: crypto.randomUUID(),
  name: `Scan ${number}.${extension}`,
  read: async () => picture,
});

/** A computer's chooser hands over any file, whatever was asked for. */
function pageOf(file: File, index: number): ScanPage | null {
  const type = mediaMimeType(encodeURIComponent(file.name), file.type);
  if (!type?.startsWith("image/")) return null;
  const extension = type === "image/jpeg" ? "jpg" : type.slice("image/".length);
  return scanPage(file.slice(0, file.size, type), index + 1, extension);
}

/** The system's scanner, which in a browser is its picker of several pictures. Call it inside the tap. */
export async function scanDocumentPages(): Promise<ScanOutcome> {
  const files = await pickFiles({ accept: "image/*", multiple: true }).catch(() => null);
  if (files?.length === 0) return { status: "canceled" };
  const pages = files?.map(pageOf);
  return pages?.every((page) => page !== null) ? { status: "pages", pages } : { status: "failed" };
}
