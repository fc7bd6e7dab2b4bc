import type { PDFViewer } from "pdfjs-dist/legacy/web/pdf_viewer.mjs";
import { clamp } from "@/lib/clamp";
import { together } from "@/lib/listen";
import { attachKeyZoom } from "@/platform/input/keyZoom";
import { attachPinch } from "@/platform/input/touches";
import { attachWheelZoom } from "@/platform/input/wheelZoom";
import { measureInFrame, observeSize, type Point } from "@/platform/measure";

const MAX_ZOOM = 5;
/** Until the fingers have rested this long the pages are only stretched, not drawn again. */
const REDRAW_AFTER_MS = 300;

/** Fits the pages to the width, and lets a pinch, Ctrl with the wheel or a key enlarge them. The answer detaches it. */
export function attachPdfZoom(viewer: PDFViewer): () => void {
  const { container } = viewer;
  let fittedWidth = 0;
  let fitted = 1;
  let zoom = 1;
  let zoomAtPinch = 1;

  function fitToWidth(): void {
    if (container.clientWidth === fittedWidth) return;
    fittedWidth = container.clientWidth;
    viewer.currentScaleValue = "page-width";
    fitted = viewer.currentScale;
    zoom = 1;
    container.toggleAttribute("data-zoomed", false);
  }

  function zoomTo(wanted: number, at?: Point): void {
    const box = measureInFrame(container);
    if (!box) return;
    zoom = clamp(wanted, 1, MAX_ZOOM);
    container.toggleAttribute("data-zoomed", zoom > 1);
    viewer.updateScale({
      scaleFactor: (fitted * zoom) / viewer.currentScale,
      origin: at ? [at.x - box.x, at.y - box.y] : [box.width / 2, box.height / 2],
      drawingDelay: REDRAW_AFTER_MS,
    });
  }

  fitToWidth();
  return together(
    // A height that changes, as under a keyboard, must bring more pages into view.
    observeSize(container, () => {
      fitToWidth();
      viewer.update();
    }),
    attachWheelZoom(container, (factor, at) => zoomTo(zoom * factor, at)),
    attachKeyZoom(container, (factor) => zoomTo(zoom * factor)),
    attachPinch(container, {
      onStart() {
        zoomAtPinch = zoom;
      },
      onMove: ({ scale, center }) => zoomTo(zoomAtPinch * scale, center),
    }),
  );
}
