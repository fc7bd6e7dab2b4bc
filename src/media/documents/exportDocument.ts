import type { Asset } from "@/repositories/client";
import { currentAppLanguage } from "@/strings/language";
import { exportTexts } from "@/strings/web/export";
import { withoutEnding } from "../files/assetNames";
import { startLateShare } from "../share/lateShare";
import { shareSystemFile } from "../share/systemShare";
import { showFailure } from "../viewer/showFailure";
import type { DocumentKind, DocumentText } from "./documentModel";
import { documentToMarkdown } from "./documentToMarkdown";
import { loadAsMarkdown } from "./loadDocument";
import { titledFileName } from "./titledFileName";

/**
 * Hands a document's text to another app as a Markdown file: all of it, also where only the beginning is shown.
 * Call it inside the press; it never rejects.
 */
export async function exportDocument(asset: Asset, kind: DocumentKind, shown: DocumentText): Promise<void> {
  const { strings, tag } = currentAppLanguage();
  const late = startLateShare(exportTexts(tag).runningDocument);
  const markdown = shown.clipped
    ? await loadAsMarkdown(asset, kind, shown.marks)
    : documentToMarkdown(kind, shown);
  late.end();
  if (markdown === null) return showFailure(strings.documentExportFailed);

  const mimeType = "text/markdown";
  const file = new File([markdown], titledFileName(withoutEnding(asset.displayName), "md"), {
    type: mimeType,
  });
  if (!(await late.whenWritten(file))) return;
  if ((await shareSystemFile(file, { mimeType })) !== "closed") showFailure(strings.documentExportFailed);
}
