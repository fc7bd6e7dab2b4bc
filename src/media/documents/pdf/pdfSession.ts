/*
 * Holds the state of one attachment while it is read, opened and shown. `open` starts a run that
 * moves the state from loading to missing, ready or a failure. After ready the run stays pending
 * on `ended`, so a worker that is lost later still turns the state into a failure. Closing aborts
 * the signal, and a rejection that follows is ignored.
 */
import { createStore } from "@/lib/store";
import type { Asset } from "@/repositories/client";
import type { DocumentPlaceStore } from "../documentPlace";
import { readAssetFile } from "../loadDocument";
import type { OpenPdf } from "./openPdf";
import { type PdfFailure, pdfFailureKind } from "./pdfError";
import { extractPdfText } from "./pdfText";
import type { PdfListeners, ShownPdf } from "./showPdf";

export interface ReadyPdf {
  status: "ready";
  show(container: HTMLDivElement, place: DocumentPlaceStore, listeners: PdfListeners): ShownPdf;
  /** Read at the first call only. */
  pageTexts(): Promise<string[]>;
}

export type PdfState = { status: "loading" | "missing" | PdfFailure } | ReadyPdf;

function ready(opened: OpenPdf, showPdf: typeof import("./showPdf").showPdf): ReadyPdf {
  let texts: Promise<string[]> | undefined;
  return {
    status: "ready",
    show: (container, place, listeners) => showPdf(container, opened, place, listeners),
    pageTexts() {
      // The promise is kept, not its result, so calls that overlap share one reading, and a failed
      // reading is not tried again.
      texts ??= extractPdfText(opened);
      return texts;
    },
  };
}

/** One attachment as a PDF. The library, which is large, loads with the first one. */
export function createPdfSession(asset: Asset) {
  const state = createStore<PdfState>({ status: "loading" });

  async function run(signal: AbortSignal): Promise<void> {
    const file = await readAssetFile(asset);
    if (!file) return state.set({ status: "missing" });
    const opening = import("./openPdf").then(({ openPdf }) => openPdf(file, signal));
    const [opened, { showPdf }] = await Promise.all([opening, import("./showPdf")]);
    if (!signal.aborted) state.set(ready(opened, showPdf));
    await opened.ended;
  }

  return {
    state,
    /** Opens the file. Returns a function that closes it. */
    open(): () => void {
      const life = new AbortController();
      run(life.signal).catch((error) => {
        if (life.signal.aborted) return;
        // If loading `showPdf` fails, the file may still have opened, and its worker would go on
        // running without this.
        life.abort();
        state.set({ status: pdfFailureKind(error) });
      });
      return () => life.abort();
    },
  };
}
