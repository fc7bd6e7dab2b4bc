import { createStore, type WritableStore } from "@/lib/store";

/** A point of a PDF's page, in the units of the file. */
export interface PlaceOnPage {
  pageNumber: number;
  left: number;
  top: number;
}

/** Where the reader is in a document. Nothing depends on the width of the screen, which may be turned meanwhile. */
export interface DocumentPlace {
  /** A row of the text, and how far the reader has scrolled into it. */
  text?: { row: number; by: number };
  /** Stands in the upper left corner of the view. */
  page?: PlaceOnPage;
  /** Of a PDF's pages; 1 fits them to the width. */
  zoom?: number;
  /** A PDF is being read as text. */
  asText?: boolean;
}

export type DocumentPlaceStore = WritableStore<DocumentPlace>;

/** The place of each document by its id. Pages come and go while the viewer is open; these stay. */
export function createDocumentPlaces(): (assetId: string) => DocumentPlaceStore {
  const places = new Map<string, DocumentPlaceStore>();
  return (assetId) => {
    const place = places.get(assetId) ?? createStore<DocumentPlace>({});
    places.set(assetId, place);
    return place;
  };
}
