/*
 * Opens a PDF asset in a session and draws what the session's state calls for: a loading sign, the
 * pages with their toolbar, or a notice. A ready file goes to `OpenFile`, which holds the mode,
 * the page number and the search that toolbar and view share. In text mode `PdfText` fetches the
 * texts of the pages and leaves drawing them to `renderText` if it is given. The mode is also
 * written to `place`, so a page that is mounted again starts in it.
 */
import { type ReactNode, useEffect, useState } from "react";
import { type ControlIconName, NativeControlIcon } from "@/design/icons/NativeControlIcon";
import { size } from "@/design/theme/tokens";
import { useStore } from "@/lib/useStore";
import type { Asset } from "@/repositories/client";
import type { StringKey } from "@/strings/table";
import { useAppLanguage } from "@/strings/useAppLanguage";
import type { DocumentPlaceStore } from "../documentPlace";
import { FileLoading, FileNotice } from "../FileNotice";
import styles from "./PdfPage.module.css";
import { type PdfMode, PdfToolbar } from "./PdfToolbar";
import { PdfView } from "./PdfView";
import { createPdfSession, type ReadyPdf } from "./pdfSession";
import { joinPdfPages, pdfHasText } from "./pdfText";
import { usePdfFind } from "./usePdfFind";

/**
 * Text, icon and test ID of each notice. Session states other than "ready" and "loading" are
 * looked up here by name, so a new one needs an entry. `satisfies` checks the entries but keeps
 * the exact keys for `keyof typeof NOTICES`.
 */
const NOTICES = {
  missing: ["attachmentUnavailable", "filePdf", "pdf-unavailable-file"],
  encrypted: ["pdfEncrypted", "lock", "pdf-encrypted"],
  failed: ["pdfFailed", "filePdf", "pdf-failed"],
  textFailed: ["pdfTextFailed", "filePdf", "pdf-text-failed"],
  textEmpty: ["pdfTextEmpty", "filePdf", "pdf-text-empty"],
} satisfies Record<string, [StringKey, ControlIconName, string]>;

interface PdfPageProps {
  /** Read once: give each asset a page of its own. */
  asset: Asset;
  place: DocumentPlaceStore;
  onOpenIn: () => void;
  /** Draws the texts of the pages. Without it they stand as plain text. */
  renderText?: (pages: readonly string[]) => ReactNode;
}

type OpenFileProps = Omit<PdfPageProps, "onOpenIn"> & { file: ReadyPdf };

/**
 * Without `onOpenIn` the notice offers no other app. The two notices about text go without it,
 * since the toolbar still leads back to the pages.
 */
function PdfNotice({ of, onOpenIn }: { of: keyof typeof NOTICES; onOpenIn?: () => void }) {
  const { strings } = useAppLanguage();
  const [text, icon, testID] = NOTICES[of];
  return (
    <FileNotice
      text={strings[text]}
      figure={<NativeControlIcon name={icon} size={size.icon.lg} />}
      openIn={onOpenIn && { testID: "pdf-open-in", onPress: onOpenIn }}
      testID={testID}
    />
  );
}

/**
 * Mounted in text mode only, so the texts aren't asked for before that, and each return to the
 * text calls `pageTexts` again.
 */
function PdfText({ file, renderText }: Pick<OpenFileProps, "file" | "renderText">) {
  const { strings } = useAppLanguage();
  const [pages, setPages] = useState<string[] | "failed">();
  // A rejection becomes the state "failed" and so a notice. `void` keeps the promise from being
  // returned as the effect's cleanup.
  useEffect(() => void file.pageTexts().then(setPages, () => setPages("failed")), [file]);

  // An empty array is truthy, so a file without page texts gets past this line to the check for
  // text and doesn't seem to load forever.
  if (!pages) return <FileLoading label={strings.pdfTextLoading} testID="pdf-text-loading" />;
  if (pages === "failed") return <PdfNotice of="textFailed" />;
  if (!pdfHasText(pages)) return <PdfNotice of="textEmpty" />;
  if (renderText) return renderText(pages);
  return (
    <p className={styles.plainText} data-testid="pdf-text">
      {joinPdfPages(pages)}
    </p>
  );
}

function OpenFile({ file, asset, place, renderText }: OpenFileProps) {
  // `place` is read for the first render only; after that `chooseMode` keeps the two in step.
  const [mode, setMode] = useState<PdfMode>(place.getSnapshot().asText ? "text" : "page");
  const [page, setPage] = useState<{ index: number; count: number } | null>(null);
  const find = usePdfFind();
  function chooseMode(chosen: PdfMode) {
    // The spread carries the page, the zoom and the place in the text over into the new record.
    place.set({ ...place.getSnapshot(), asText: chosen === "text" });
    setMode(chosen);
  }
  // `PdfView` stays mounted in text mode and is only told to hide, so coming back to the pages
  // doesn't mount it anew.
  return (
    <>
      <PdfToolbar mode={mode} page={page} find={find} onMode={chooseMode} />
      <div className={styles.content}>
        <PdfView
          file={file}
          place={place}
          label={asset.displayName}
          findRequest={find.request}
          hidden={mode !== "page"}
          onPageChange={setPage}
          onFindResult={find.setResult}
        />
        {mode === "text" && <PdfText file={file} renderText={renderText} />}
      </div>
    </>
  );
}

/** A PDF as its pages or as its text, or the reason why it can be shown as neither. */
export function PdfPage({ asset, place, onOpenIn, renderText }: PdfPageProps) {
  const { strings } = useAppLanguage();
  // Later renders keep this first session, even if `asset` changes; that is why each asset needs a
  // page of its own.
  const [session] = useState(() => createPdfSession(asset));
  // `open` is itself the effect: it is called without its session as `this`, and what it returns
  // serves as the cleanup.
  useEffect(session.open, [session]);
  const file = useStore(session.state);

  function content() {
    if (file.status === "ready") return <OpenFile {...{ file, asset, place, renderText }} />;
    if (file.status === "loading") return <FileLoading label={strings.pdfLoading} testID="pdf-loading" />;
    // A missing file leaves nothing that another app could open.
    return <PdfNotice of={file.status} onOpenIn={file.status === "missing" ? undefined : onOpenIn} />;
  }
  return (
    <div className={styles.page} data-testid="pdf-page">
      {content()}
    </div>
  );
}
