import { messageOf } from "@/lib/errors";
import { canDrawTextPictures } from "@/platform/textPictures";
import { lazyWorker } from "@/platform/worker/lazyWorker";
import { PdfError } from "../pdf/pdfError";
import type { PdfTextRun } from "./pdfTextRun";

/** Copying all the runs of a long conversation to the worker at once would stall the page. */
const RUNS_AT_ONCE = 2000;

export function composeTextPdfAvailable(): boolean {
  return typeof Worker === "function" && canDrawTextPictures();
}

/** Writes a PDF in a worker that lives for this one document. Null where composing isn't available. */
export async function composeTextPdf(
  title: string,
  logoPngBase64: string,
  runs: readonly PdfTextRun[],
): Promise<Blob | null> {
  if (!composeTextPdfAvailable()) return null;
  const worker = lazyWorker(
    () => new Worker(new URL("./pdfWriterWorker.ts", import.meta.url), { type: "module" }),
  );
  try {
    for (let start = 0; start < runs.length; start += RUNS_AT_ONCE) {
      await worker.call(["add"], [runs.slice(start, start + RUNS_AT_ONCE)]);
    }
    return await worker.call<Blob>(["write"], [title, logoPngBase64]);
  } catch (error) {
    throw new PdfError("failed", messageOf(error));
  } finally {
    worker.stop();
  }
}
