// In this order: the library needs those functions, and its viewer finds it on the global object.
import "@/platform/recentFunctions";
import { AnnotationEditorType, AnnotationMode } from "pdfjs-dist/legacy/build/pdf.mjs";
import {
  EventBus,
  FindState,
  LinkTarget,
  PDFFindController,
  PDFLinkService,
  type PDFPageView,
  PDFViewer,
  RenderingStates,
} from "pdfjs-dist/legacy/web/pdf_viewer.mjs";
import "pdfjs-dist/legacy/web/pdf_viewer.css";
import { listen, together } from "@/lib/listen";
import { startDeadline } from "@/platform/deadline";
import type { DocumentPlaceStore } from "../documentPlace";
import type { PdfFindRequest, PdfFindResult } from "./findRequest";
import type { OpenPdf } from "./openPdf";
import { PDF_ICON_FOLDER } from "./pdfData";
import { followPlace } from "./pdfPlace";
import { attachPdfZoom } from "./pdfZoom";

const MAX_CANVAS_PIXELS = 2 ** 23;

export interface PdfListeners {
  /** `index` counts from 0. */
  onPageChange(page: { index: number; count: number }): void;
  onFindResult(result: PdfFindResult): void;
}

export interface ShownPdf {
  find(request: PdfFindRequest): void;
  dispose(): void;
}

interface FindEvent {
  state?: number;
  matchesCount: { current: number; total: number };
}

/**
 * Draws the pages in view into the container, which must be positioned absolutely and hold one empty `div`. It
 * begins at `place` and keeps that up to date.
 */
export function showPdf(
  container: HTMLDivElement,
  { pdf, giveUp }: OpenPdf,
  place: DocumentPlaceStore,
  listeners: PdfListeners,
): ShownPdf {
  const life = new AbortController();
  const eventBus = new EventBus();
  const linkService = new PDFLinkService({
    eventBus,
    externalLinkTarget: LinkTarget.BLANK,
    externalLinkRel: "noopener noreferrer nofollow",
    ignoreDestinationZoom: true,
  });
  const viewer = new PDFViewer({
    container,
    eventBus,
    linkService,
    findController: new PDFFindController({ eventBus, linkService }),
    // Forms are drawn but can't be filled: nothing would save them.
    annotationMode: AnnotationMode.ENABLE,
    annotationEditorMode: AnnotationEditorType.DISABLE,
    maxCanvasPixels: MAX_CANVAS_PIXELS,
    removePageBorders: true,
    imageResourcesPath: PDF_ICON_FOLDER,
    // It takes this, though its types don't say so.
    ...{ abortSignal: life.signal },
  });
  linkService.setViewer(viewer);

  const on = <Event>(name: string, listener: (event: Event) => void) =>
    eventBus.on(name, listener, { signal: life.signal });
  // A file may name an icon that only another program has.
  const showPlainIcon = ({ target }: Event) => {
    const plain = `${PDF_ICON_FOLDER}annotation-note.svg`;
    if (target instanceof HTMLImageElement && target.src !== plain) target.src = plain;
  };
  listen(container, "error", showPlainIcon, { capture: true, signal: life.signal });
  const reportPage = () =>
    listeners.onPageChange({ index: viewer.currentPageNumber - 1, count: pdf.numPages });
  let stopFollowing = () => {};
  on("pagechanging", reportPage);
  on("pagesinit", () => {
    stopFollowing = together(attachPdfZoom(viewer, place), followPlace(viewer, place));
    // The library reports no change for the page that it begins with.
    reportPage();
  });

  const drawing = new Map<PDFPageView, () => void>();
  on<{ source: PDFPageView }>("pagerender", ({ source }) => {
    drawing.get(source)?.();
    // A page that has left the view rests or is dropped without a word.
    drawing.set(
      source,
      startDeadline(() => source.renderingState === RenderingStates.RUNNING && giveUp()),
    );
  });
  on<{ source: PDFPageView }>("pagerendered", ({ source }) => drawing.get(source)?.());

  let query = "";
  const reportMatches = ({ state, matchesCount: { current, total } }: FindEvent) => {
    if (state === FindState.PENDING || (current === 0 && state !== FindState.NOT_FOUND)) return;
    listeners.onFindResult({ query, index: current - 1, count: total });
  };
  on("updatefindmatchescount", reportMatches);
  on("updatefindcontrolstate", reportMatches);

  viewer.setDocument(pdf);
  linkService.setDocument(pdf);

  return {
    find(request) {
      query = request.query;
      if (query === "") return eventBus.dispatch("findbarclose", {});
      eventBus.dispatch("find", {
        // Without a type the library would wait once more for the typing to rest.
        type: request.direction === "first" ? "new" : "again",
        query,
        findPrevious: request.direction === "previous",
        highlightAll: true,
      });
    },
    dispose() {
      for (const stop of drawing.values()) stop();
      stopFollowing();
      viewer.setDocument(null as never);
      linkService.setDocument(null);
      life.abort();
    },
  };
}
