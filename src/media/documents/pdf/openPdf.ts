import "@/platform/recentFunctions";
import {
  getDocument,
  type PDFDocumentLoadingTask,
  type PDFDocumentProxy,
  PDFWorker,
  VerbosityLevel,
} from "pdfjs-dist/legacy/build/pdf.mjs";
import { listen } from "@/lib/listen";
import { startDeadline } from "@/platform/deadline";
import { systemTimers } from "@/platform/timers";
import { PDF_DATA_FOLDERS } from "./pdfData";
import { PdfError } from "./pdfError";

const MAX_IMAGE_PIXELS = 1e8;
/** The page keeps an element for each, and the count is only the file's claim. */
const MAX_PAGES = 10_000;
const CHECK_EVERY_MS = 1000;
const LAST_ANSWER_MS = 500;

export interface OpenPdf {
  pdf: PDFDocumentProxy;
  /** Never fulfils. Rejects when the file was closed or given up; its worker ends with it. */
  ended: Promise<never>;
  /** Ends the worker over a file that takes too long. */
  giveUp(): void;
}

/** A stream that unpacks without end keeps the worker from answering anything, so it is asked again and again. */
function watchAnswers(pdf: PDFDocumentProxy, onSilent: () => void): () => void {
  let stopped = false;
  let cancel = () => {};
  function ask(): void {
    cancel = startDeadline(onSilent);
    const answered = () => {
      cancel();
      if (!stopped) cancel = systemTimers.after(CHECK_EVERY_MS, ask);
    };
    pdf.getPageLayout().then(answered, answered);
  }
  ask();
  return () => {
    stopped = true;
    cancel();
  };
}

/** The library takes the file's fonts off the page only once its worker has answered, which a stuck one never does. */
function endWorker(thread: Worker, task: PDFDocumentLoadingTask | undefined): void {
  const terminate = () => thread.terminate();
  systemTimers.after(LAST_ANSWER_MS, terminate);
  Promise.resolve(task?.destroy()).then(terminate, terminate);
}

/**
 * Opens the file in a worker of its own, which lives until `signal` aborts or the file is given up. No script of
 * the file runs. It rejects for a file that is protected, broken or too slow to open.
 */
export async function openPdf(file: Blob, signal: AbortSignal): Promise<OpenPdf> {
  signal.throwIfAborted();
  const thread = new Worker(new URL("./pdfWorker.ts", import.meta.url), { type: "module" });
  let task: PDFDocumentLoadingTask | undefined;
  const cleanUps = [() => endWorker(thread, task)];
  let end = (_error: unknown) => {};
  const ended = new Promise<never>((_, reject) => {
    end = (error) => {
      for (const cleanUp of cleanUps.splice(0).reverse()) cleanUp();
      reject(error);
    };
  });
  const giveUp = () => end(new PdfError("failed", "the file takes too long, or its worker has stopped"));
  cleanUps.push(
    listen(signal, "abort", () => end(signal.reason)),
    listen(thread, "error", giveUp),
  );

  try {
    // The deadline starts with the worker's first word: a slow download of its code isn't the file's fault.
    const started = new Promise((resolve) => listen(thread, "message", resolve, { once: true }));
    const [data] = await Promise.race([Promise.all([file.arrayBuffer(), started]), ended]);
    const worker = PDFWorker.create({ port: thread, verbosity: VerbosityLevel.ERRORS });
    task = getDocument({
      data,
      worker,
      ...PDF_DATA_FOLDERS,
      maxImageSize: MAX_IMAGE_PIXELS,
      verbosity: VerbosityLevel.ERRORS,
    });
    const stopDeadline = startDeadline(giveUp);
    cleanUps.push(stopDeadline);
    const pdf = await Promise.race([task.promise, ended]);
    if (pdf.numPages > MAX_PAGES) throw new PdfError("failed", "the file has too many pages");
    await Promise.race([pdf.getPage(1), ended]);
    stopDeadline();
    cleanUps.push(watchAnswers(pdf, giveUp));
    return { pdf, ended, giveUp };
  } catch (error) {
    end(error);
    return ended;
  }
}
