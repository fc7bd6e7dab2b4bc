import type { PDFViewer } from "pdfjs-dist/legacy/web/pdf_viewer.mjs";
import { clamp } from "@/lib/clamp";
import { listen, together } from "@/lib/listen";
import { attachKeyZoom } from "@/platform/input/keyZoom";
import { attachPinch } from "@/platform/input/touches";
import { attachWheelZoom } from "@/platform/input/wheelZoom";
import { measureInFrame, observeSize, type Point } from "@/platform/measure";
import type { DocumentPlaceStore } from "../documentPlace";
import { scrollToPlace } from "./pdfPlace";

const MAX_ZOOM = 5;
const KEY_SCROLL = 48;
/** Until the fingers have rested this long the pages are only stretched, not drawn again. */
const REDRAW_AFTER_MS = 300;

/**
 * Fits the pages to the width, and lets a pinch, Ctrl with the wheel or a key enlarge them. They begin at `place`,
 * and stay there when the width changes. Returns a function that detaches it.
 */
export function attachPdfZoom(viewer: PDFViewer, place: DocumentPlaceStore): () => void {
  const { container } = viewer;
  let fittedWidth = 0;
  let fitted = 1;
  let zoom = place.getSnapshot().zoom ?? 1;
  let zoomAtPinch = 1;
  let stopMoveListener = () => {};

  function fitToWidth(): void {
    // It is 0 once the box has left the page.
    if (!container.clientWidth || container.clientWidth === fittedWidth) return;
    fittedWidth = container.clientWidth;
    const { page } = place.getSnapshot();
    viewer.currentScaleValue = "page-width";
    fitted = viewer.currentScale;
    if (zoom > 1) zoomTo(zoom);
    if (page) scrollToPlace(viewer, page);
  }

  function zoomTo(wanted: number, at?: Point): void {
    const box = measureInFrame(container);
    if (!box) return;
    zoom = clamp(wanted, 1, MAX_ZOOM);
    place.set({ ...place.getSnapshot(), zoom });
    viewer.updateScale({
      scaleFactor: (fitted * zoom) / viewer.currentScale,
      origin: at ? [at.x - box.x, at.y - box.y] : [box.width / 2, box.height / 2],
      drawingDelay: REDRAW_AFTER_MS,
    });
    // The step above ends at a whole percentage, which may be wider than the box.
    if (zoom === 1) viewer.currentScale = fitted;
  }

  /** One page can be wider than the others, so it isn't a matter of the zoom alone. */
  function noteWidth(): void {
    const wide = container.scrollWidth > container.clientWidth + 1;
    if (wide === container.hasAttribute("data-wide")) return;
    container.toggleAttribute("data-wide", wide);
    stopMoveListener();
    // Safari lets the viewer take over a drag at the edge only if such a listener stood when the finger came down.
    if (wide) stopMoveListener = listen(container, "touchmove", () => {}, { passive: false });
  }

  const life = new AbortController();
  for (const name of ["pagesloaded", "updateviewarea"]) {
    viewer.eventBus.on(name, noteWidth, { signal: life.signal });
  }
  fitToWidth();
  return together(
    () => life.abort(),
    () => stopMoveListener(),
    // A height that changes, as under a keyboard, must bring more pages into view.
    observeSize(container, () => {
      fitToWidth();
      viewer.update();
    }),
    attachWheelZoom(container, (factor, at) => zoomTo(zoom * factor, at)),
    attachKeyZoom(
      container,
      (factor) => zoomTo(zoom * factor),
      ({ x, y }) => {
        const { scrollLeft } = container;
        container.scrollBy(x * KEY_SCROLL, zoom > 1 ? y * KEY_SCROLL : 0);
        return zoom > 1 || container.scrollLeft !== scrollLeft;
      },
    ),
    attachPinch(container, {
      onStart() {
        zoomAtPinch = zoom;
      },
      onMove: ({ scale, center }) => zoomTo(zoomAtPinch * scale, center),
    }),
  );
}
