import { useEffect, useLayoutEffect, useRef, useState } from "react";
import { Text } from "@/design/Text";
import { ForceDarkTheme } from "@/design/theme/ForceDarkTheme";
import type { Asset } from "@/repositories/client";
import { useAppLanguage } from "@/strings/useAppLanguage";
import { checkedAssetUri } from "../files/assetFiles";
import { useAssetUri } from "../files/useAssetUri";
import type { DocumentKind, DocumentReadResult } from "./documentModel";
import type { DocumentPlaceStore } from "./documentPlace";
import type { DocumentExcerptsProps } from "./excerptsContext";
import { exportDocument } from "./exportDocument";
import { FileLoading, FileNotice } from "./FileNotice";
import styles from "./FilePage.module.css";
import { documentKind, fileExtension, isPdf, isTextPreviewable } from "./fileKinds";
import { loadDocument, loadRawText } from "./loadDocument";
import { PdfPage } from "./pdf/PdfPage";
import { pdfPagesAsText } from "./pdf/pdfText";
import { takeReadingFocus } from "./readingFocus";
import { DocumentTextView } from "./text/DocumentTextView";

interface FilePageProps {
  /** Read once: give each asset a page of its own. */
  asset: Asset;
  /** This is the page on screen. */
  active: boolean;
  place: DocumentPlaceStore;
  onOpenIn: () => void;
  onLeave: DocumentExcerptsProps["onLeave"];
  /** Is given the export of the text while this page is on screen and has one. */
  onExportReady: (exporting: { run(): void } | null) => void;
}

function NoPreview({ asset, onOpenIn, text }: FilePageProps & { text: string }) {
  const { strings } = useAppLanguage();
  const exists = useAssetUri(asset) !== null;
  // Of a kind that isn't read here nobody has looked for the file yet.
  useEffect(() => void checkedAssetUri(asset), [asset]);
  const tile = (
    <Text aria-hidden variant="footnoteStrong" cap={1} className={styles.tile}>
      {fileExtension(asset).toUpperCase() || strings.attachmentFile}
    </Text>
  );
  const openIn = exists ? { testID: "file-open-in", onPress: onOpenIn } : undefined;
  const notice = exists ? text : strings.attachmentUnavailable;
  return <FileNotice text={notice} figure={tile} openIn={openIn} testID="file-no-preview" />;
}

function ReadDocument({ kind, ...page }: FilePageProps & { kind: DocumentKind }) {
  const { asset, active, onLeave, onExportReady } = page;
  const { strings } = useAppLanguage();
  const [result, setResult] = useState<DocumentReadResult>();
  useEffect(() => {
    const reading = new AbortController();
    void loadDocument(asset, kind, reading.signal).then((read) => reading.signal.aborted || setResult(read));
    return () => reading.abort();
  }, [asset, kind]);
  useEffect(() => {
    if (!active || !result?.ok) return;
    onExportReady({ run: () => void exportDocument(asset, kind, result) });
    return () => onExportReady(null);
  }, [active, result, asset, kind, onExportReady]);

  if (!result) return <FileLoading />;
  if (!result.ok) {
    const tooLarge = result.reason === "too_large";
    return <NoPreview {...page} text={tooLarge ? strings.documentTooLarge : strings.documentUnreadable} />;
  }
  return (
    <DocumentTextView
      source={result}
      assetId={asset.id}
      place={page.place}
      onExport={(shown) => void exportDocument(asset, kind, shown)}
      onLeave={onLeave}
    />
  );
}

function RawText(page: FilePageProps) {
  const { strings } = useAppLanguage();
  const [raw, setRaw] = useState<Awaited<ReturnType<typeof loadRawText>>>();
  const { asset, place } = page;
  useEffect(() => void loadRawText(asset).then(setRaw), [asset]);
  const [scrollBack] = useState(() => (box: HTMLElement | null) => {
    if (!box) return;
    box.scrollTop = place.getSnapshot().text?.by ?? 0;
    takeReadingFocus(box);
  });

  if (raw === undefined) return <FileLoading />;
  if (raw === null) return <NoPreview {...page} text={strings.filePreviewUnavailable} />;
  return (
    <div
      ref={scrollBack}
      role="document"
      // biome-ignore lint/a11y/noNoninteractiveTabindex: the keys scroll it
      tabIndex={0}
      className={styles.raw}
      data-testid="file-text-preview"
      onScroll={(event) => place.set({ text: { row: 0, by: event.currentTarget.scrollTop } })}
    >
      <pre className={styles.rawText}>{raw.text}</pre>
      {raw.clipped && (
        <Text as="p" variant="footnote" className={styles.clipped}>
          {strings.filePreviewClipped}
        </Text>
      )}
    </div>
  );
}

function PdfText({ asset, place, onLeave, pages }: FilePageProps & { pages: readonly string[] }) {
  const source = { text: pdfPagesAsText(pages), marks: [], clipped: false };
  return (
    <DocumentTextView
      source={source}
      assetId={asset.id}
      place={place}
      onLeave={onLeave}
      idPrefix="pdf-text"
    />
  );
}

function Content(page: FilePageProps) {
  const { asset, active, place, onOpenIn } = page;
  const { strings } = useAppLanguage();
  // An open PDF holds a worker and much memory, so only the one on screen is open.
  if (isPdf(asset)) {
    const renderText = (pages: readonly string[]) => <PdfText {...page} pages={pages} />;
    return active && <PdfPage asset={asset} place={place} onOpenIn={onOpenIn} renderText={renderText} />;
  }
  const kind = documentKind(asset);
  if (kind) return <ReadDocument {...page} kind={kind} />;
  if (isTextPreviewable(asset)) return <RawText {...page} />;
  return <NoPreview {...page} text={strings.filePreviewUnavailable} />;
}

/** The viewer's page for a file: a PDF, a document that we read, raw text, or the way to another app. */
export function FilePage(page: FilePageProps) {
  const { active } = page;
  const root = useRef<HTMLDivElement>(null);
  // While the document loads, its page holds the focus for it. Else "Close" would get it, and Space would press that.
  useLayoutEffect(() => {
    const shown = root.current?.querySelector<HTMLElement>("[role=document]") ?? root.current;
    if (active && shown) takeReadingFocus(shown);
  }, [active]);
  return (
    // The page is black in both themes, so its controls are the dark ones.
    <ForceDarkTheme>
      <div ref={root} tabIndex={-1} className={styles.page} data-selects-text data-testid="file-page">
        <Content {...page} />
      </div>
    </ForceDarkTheme>
  );
}
