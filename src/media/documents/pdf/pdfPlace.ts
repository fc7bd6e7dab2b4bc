import type { PDFViewer } from "pdfjs-dist/legacy/web/pdf_viewer.mjs";
import { listen, together } from "@/lib/listen";
import type { DocumentPlaceStore, PlaceOnPage } from "../documentPlace";

export function scrollToPlace(viewer: PDFViewer, { pageNumber, left, top }: PlaceOnPage): void {
  const destArray = [null, { name: "XYZ" }, left, top, null];
  viewer.scrollPageIntoView({ pageNumber, destArray, allowNegativeOffset: true });
}

/**
 * Notes in `place` where the reader is. The library guesses the size of each page until it has seen it, so the page
 * that the reader comes back to moves once more, and is sought again then. Returns a function that ends it.
 */
export function followPlace(viewer: PDFViewer, place: DocumentPlaceStore): () => void {
  const { container, eventBus } = viewer;
  const life = new AbortController();
  let sought = place.getSnapshot().page;
  const goOn = () => {
    sought = undefined;
  };
  const note = ({ location }: { location: PlaceOnPage }) => {
    if (!sought) place.set({ ...place.getSnapshot(), page: location });
  };
  const seekAgain = () => {
    if (sought) scrollToPlace(viewer, sought);
    goOn();
  };
  eventBus.on("updateviewarea", note, { signal: life.signal });
  eventBus.on("pagesloaded", seekAgain, { signal: life.signal });
  const stopListening = listen(container.ownerDocument, ["pointerdown", "wheel", "keydown"], goOn, {
    capture: true,
    passive: true,
  });
  return together(stopListening, () => life.abort());
}
