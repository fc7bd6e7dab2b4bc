import { useEffect, useRef } from "react";
import type { DocumentPlaceStore } from "../documentPlace";
import { takeReadingFocus } from "../readingFocus";
import type { PdfFindRequest } from "./findRequest";
import styles from "./PdfPage.module.css";
import type { ReadyPdf } from "./pdfSession";
import type { PdfListeners, ShownPdf } from "./showPdf";

/** The listeners must keep their identity. */
interface PdfViewProps extends PdfListeners {
  file: ReadyPdf;
  place: DocumentPlaceStore;
  label: string;
  findRequest: PdfFindRequest | null;
  /** It keeps its place while the text is shown instead. */
  hidden: boolean;
}

/** The pages of a PDF in one scrolling column. React draws only the box; what is inside belongs to the library. */
export function PdfView({
  file,
  place,
  label,
  findRequest,
  hidden,
  onPageChange,
  onFindResult,
}: PdfViewProps) {
  const container = useRef<HTMLDivElement>(null);
  const shown = useRef<ShownPdf>(null);
  useEffect(() => {
    if (!container.current) return;
    shown.current = file.show(container.current, place, { onPageChange, onFindResult });
    takeReadingFocus(container.current);
    return shown.current.dispose;
  }, [file, place, onPageChange, onFindResult]);
  useEffect(() => {
    if (findRequest) shown.current?.find(findRequest);
  }, [findRequest]);

  return (
    <div
      ref={container}
      role="document"
      aria-label={label}
      // biome-ignore lint/a11y/noNoninteractiveTabindex: the keys scroll it
      tabIndex={0}
      inert={hidden}
      className={styles.view}
      data-testid="pdf-view"
    >
      <div className="pdfViewer" />
    </div>
  );
}
