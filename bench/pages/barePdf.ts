// The PDF library's own viewer with nothing around it.
import { getDocument, PDFWorker } from "pdfjs-dist/legacy/build/pdf.mjs";
import { EventBus, PDFViewer } from "pdfjs-dist/legacy/web/pdf_viewer.mjs";
import "pdfjs-dist/legacy/web/pdf_viewer.css";

declare global {
  /** Shows the file; the answer closes it. */
  var showBarePdf: (bytes: Uint8Array) => Promise<() => void>;
}

const container = document.querySelector("div") as HTMLDivElement;
// The viewer refuses a container that isn't absolutely positioned.
Object.assign(container.style, { position: "absolute", inset: "0", overflow: "auto" });
const eventBus = new EventBus();
const viewer = new PDFViewer({ container, eventBus, removePageBorders: true });
// A scale in words can only be worked out once the viewer has its pages, hence the wait for this
// event.
eventBus.on("pagesinit", () => Object.assign(viewer, { currentScaleValue: "page-width" }));

// Each call starts a worker of its own, and the function it answers ends that worker after taking
// the document out of the viewer. The answer comes when the document is set, which may be before a
// page is drawn.
globalThis.showBarePdf = async (data) => {
  const port = new Worker(new URL("../../src/media/documents/pdf/pdfWorker.ts", import.meta.url), {
    type: "module",
  });
  viewer.setDocument(await getDocument({ data, worker: PDFWorker.create({ port }) }).promise);
  return () => {
    viewer.setDocument(null as never);
    port.terminate();
  };
};
