/*
 * Ties one export to its progress display and its failure alert. The share step gets
 * late.whenWritten, and reports failure as false.
 */
import { composeTextPdfAvailable } from "@/media/documents/pdfWriter/composeTextPdf";
import { startLateShare } from "@/media/share/lateShare";
import { showAlert } from "@/platform/alert";
import type { StringTable } from "@/strings/table";
import { exportTexts } from "@/strings/web/export";
import { type ExportRequest, shareConversationAsMarkdown } from "./shareConversation";

/** Runs an export, and shows when it takes long, waits for a tap or has failed. */
export async function exportConversation(
  request: Omit<ExportRequest, "untitled">,
  strings: StringTable,
): Promise<void> {
  const late = startLateShare(exportTexts(request.locale).running);
  const shared = await shareConversationAsMarkdown(
    { ...request, untitled: strings.untitled },
    late.whenWritten,
  );
  // Reached after failures too, since shareConversationAsMarkdown catches them.
  late.end();
  if (shared) return;
  // A bare false doesn't say why, so the missing PDF writer is asked about again here.
  if (request.format === "pdf" && !composeTextPdfAvailable())
    showAlert(strings.exportPdf, strings.exportPdfLater);
  else showAlert(strings.shareFailed);
}
