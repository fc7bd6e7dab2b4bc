import { type ShownBanner, showBanner } from "@/design/banner/banners";
import { composeTextPdfAvailable } from "@/media/documents/pdfWriter/composeTextPdf";
import { askForFreshTap } from "@/media/share/freshTap";
import { showAlert } from "@/platform/alert";
import { sharingNeedsFreshTap } from "@/platform/share";
import { systemTimers } from "@/platform/timers";
import type { StringTable } from "@/strings/table";
import { exportTexts } from "@/strings/web/export";
import { type ExportRequest, shareConversationAsMarkdown } from "./shareConversation";

/** A quicker export would only flash its banner. */
const LONG_EXPORT_MS = 500;

let lastExport = 0;

/** Runs an export, and shows when it takes long, waits for a tap or has failed. */
export async function exportConversation(
  request: Omit<ExportRequest, "untitled">,
  strings: StringTable,
): Promise<void> {
  const texts = exportTexts(request.locale);
  const topic = `export-${++lastExport}`;
  let banner: ShownBanner | undefined;
  const cancelBanner = systemTimers.after(LONG_EXPORT_MS, () => {
    banner = showBanner({ topic, text: texts.running, busyLabel: texts.running, lifetimeMs: 0 });
  });

  async function whenWritten(file: File): Promise<boolean> {
    cancelBanner();
    banner?.close();
    return !sharingNeedsFreshTap(file) || askForFreshTap({ topic, text: texts.ready }, file);
  }

  const shared = await shareConversationAsMarkdown({ ...request, untitled: strings.untitled }, whenWritten);
  cancelBanner();
  banner?.close();
  if (shared) return;
  if (request.format === "pdf" && !composeTextPdfAvailable())
    showAlert(strings.exportPdf, strings.exportPdfLater);
  else showAlert(strings.shareFailed);
}
