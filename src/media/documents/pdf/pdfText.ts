import { startDeadline } from "@/platform/deadline";
import type { OpenPdf } from "./openPdf";

/**
 * The text of every page. Highlights are stored as offsets into `pdfPagesAsText` of it, so neither may ever
 * change what it gives for a file.
 */
export async function extractPdfText({ pdf, ended, giveUp }: OpenPdf): Promise<string[]> {
  const pages: string[] = [];
  for (let number = 1; number <= pdf.numPages; number++) {
    const reading = pdf.getPage(number).then((page) => page.getTextContent());
    const { items } = await Promise.race([reading, ended]).finally(startDeadline(giveUp));
    pages.push(items.map((item) => ("str" in item ? item.str + (item.hasEOL ? "\n" : "") : "")).join(""));
  }
  return pages;
}

export const pdfPagesAsText = (pages: readonly string[]): string => pages.join("\n\n");

export const pdfHasText = (pages: readonly string[]): boolean => pages.some((page) => /\S/.test(page));

/** For reading only: without the empty pages and the blanks around the others, no highlight fits it. */
export const joinPdfPages = (pages: readonly string[]): string =>
  pdfPagesAsText(pages.map((page) => page.trim()).filter(Boolean));
