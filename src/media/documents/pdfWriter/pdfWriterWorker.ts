/*
 * Collects runs from `add` calls in module state, which `write` then sets in one PDF.
 */
import { serveCalls } from "@/platform/worker/rpc";
import type { PdfTextRun } from "./pdfTextRun";
import { writePdf } from "./writePdf";

const runs: PdfTextRun[] = [];

serveCalls(self, {
  add: (more: PdfTextRun[]) => void runs.push(...more),
  write: (title: string, logoPngBase64: string) => writePdf(title, logoPngBase64, runs),
});
