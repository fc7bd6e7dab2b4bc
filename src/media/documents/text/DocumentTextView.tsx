/*
 * Cuts the text of an attachment into blocks and shows them as the rows of a virtual list, with
 * the file's own marks and the reader's highlights laid over each row. The row number ties the
 * parts together: it is the key of both mark maps, the `data-row` from which a selection is read,
 * and half of the stored reading place. Offsets elsewhere count from the start of the whole text,
 * except in the excerpt surface, which is given a slice and whose marks are moved back by the
 * slice's start.
 */
import { use, useEffect, useRef, useState } from "react";
import { VList, type VListHandle } from "virtua";
import { showBanner } from "@/design/banner/banners";
import { LazyView } from "@/design/LazyView";
import { Text } from "@/design/Text";
import { normalizeMarks, sliceMarks, snapOffset } from "@/domain";
import { MarkedText } from "@/message/MarkedText";
import { useDatabase } from "@/shell/DatabaseProvider";
import { useAppLanguage, useWebTexts } from "@/strings/useAppLanguage";
import { viewerTexts } from "@/strings/web/viewer";
import { DOCUMENT_MAX_CHARS, type DocumentText } from "../documentModel";
import type { DocumentPlaceStore } from "../documentPlace";
import { DocumentExcerptsContext, type DocumentExcerptsProps } from "../excerptsContext";
import { FileButton, FileNotice } from "../FileNotice";
import { takeReadingFocus } from "../readingFocus";
import styles from "./DocumentTextView.module.css";
import { marksByBlock, textBlocks } from "./textBlocks";
import { useEndKeys } from "./useEndKeys";
import { useHighlights } from "./useHighlights";
import { useTextSelection } from "./useTextSelection";

/** The list's own first guess is a short row, and with that it would draw twenty long blocks at once. */
const HEIGHT_PER_UNIT = 0.6;
/**
 * The floor for the guessed row height. Ten units in one block would give 6 pixels, and the list
 * would then take far too many rows to fit; blocks averaging 4000 units give 2400 and are left
 * alone.
 */
const MIN_BLOCK_HEIGHT = 100;
const NOTICE_MS = 6000;

interface DocumentTextViewProps {
  source: DocumentText;
  assetId: string;
  place: DocumentPlaceStore;
  /** Is given the text with its own marks and the highlights. */
  onExport?: (shown: DocumentText) => void;
  onLeave: DocumentExcerptsProps["onLeave"];
  /**
   * Begins each test id here, so that the default gives `document-scroll` and `document-text`.
   */
  idPrefix?: string;
}

/** A document's text with its marks and highlights. Only what is in view is drawn: a book has millions of units. */
export function DocumentTextView({
  source,
  assetId,
  place,
  onExport,
  onLeave,
  idPrefix = "document",
}: DocumentTextViewProps) {
  const { text, clipped } = source;
  const { strings } = useAppLanguage();
  const { copiedBeginning } = useWebTexts(viewerTexts);
  const { deriveAssetExcerpt } = useDatabase();
  // While this is empty, selecting text sets the state below but draws nothing.
  const excerpts = use(DocumentExcerptsContext);
  const { highlights, toggle } = useHighlights(assetId, text);
  const view = useRef<HTMLDivElement>(null);
  const list = useRef<VListHandle>(null);
  // `from` is where the slice begins in the whole text and has to stay with that slice. With a
  // `from` of 5000, a mark at 10-20 in the excerpt toggles the highlight at 5010-5020.
  const [selecting, setSelecting] = useState<{
    from: number;
    source: DocumentExcerptsProps["source"];
  } | null>(null);

  const blocks = textBlocks(text);
  // Joined block by block, as they are drawn: a file can have tens of thousands of marks.
  const ownMarks = marksByBlock(blocks, source.marks);
  // `marksByBlock` never steps back to an earlier block, so it relies on marks that come in the
  // order of their starts.
  const highlighted = marksByBlock(blocks, normalizeMarks(highlights, text));
  // The rows that hold the two ends of the selection go to `keepMounted`. If scrolling removed
  // them, the browser's selection would lose the nodes it is anchored in.
  const selectedRows = useTextSelection(view, text, blocks, ({ end }) => {
    // Only a copy that runs to the end of a clipped text is cut short without the reader's
    // knowing; one that ends earlier holds all that was selected.
    if (clipped && end === text.length)
      showBanner({ topic: "viewer", text: copiedBeginning, lifetimeMs: NOTICE_MS });
  });

  const endKeys = useEndKeys(list, blocks.length - 1);

  // Goes back to the stored place before taking the focus, which is given without scrolling and so
  // leaves the place as it is.
  useEffect(() => {
    const { row, by } = place.getSnapshot().text ?? {};
    // Compared with undefined because row 0 is a place too. `by` is the distance in pixels from
    // the top of that row.
    if (row !== undefined) list.current?.scrollToIndex(row, { offset: by });
    // The list's ref is a handle and not an element, so the scrolling box is looked up by its
    // role. A blank text draws a notice instead, and then there is no box.
    const box = view.current?.querySelector<HTMLElement>("[role=document]");
    if (box) takeReadingFocus(box);
  }, [place]);

  // Stores a row and the way into it, not the whole distance, because the heights of rows not yet
  // drawn are guesses and the total changes as they are measured. Scrolled to 3040 with row 12
  // beginning at 3000, it keeps row 12 and 40.
  function notePlace(scrolled: number) {
    if (!list.current) return;
    const row = list.current.findItemIndex(scrolled);
    // The snapshot is spread first so that whatever else the store holds about the document
    // survives.
    place.set({ ...place.getSnapshot(), text: { row, by: scrolled - list.current.getItemOffset(row) } });
  }

  /** The bubble begins where the reader is, and holds no more than its field can bear. */
  function selectText() {
    // The start of the topmost row in view, even when that row is partly scrolled away; the start
    // of the text if there is no list or no such block.
    const from = blocks[list.current?.findItemIndex(list.current.scrollOffset) ?? 0]?.start ?? 0;
    // The limit may fall inside a surrogate pair, and the slice must not end with half a
    // character.
    const range = { start: from, end: snapOffset(text, from + DOCUMENT_MAX_CHARS, "down") };
    // Only the highlights go along, cut to the same range as the text; the file's own marks stay
    // behind.
    const stretch = { id: assetId, text: text.slice(from, range.end), marks: sliceMarks(highlights, range) };
    // There is more to read if the slice stops before the end of the text, or if the text was
    // itself clipped.
    setSelecting({ from, source: { ...stretch, goesOn: clipped || range.end < text.length } });
  }

  // Stands after the hooks, which React needs in the same order on every render. A text of nothing
  // but blanks and line ends counts as empty.
  if (!/\S/.test(text)) return <FileNotice text={strings.documentEmpty} testID={`${idPrefix}-empty`} />;
  return (
    <div ref={view} className={styles.view}>
      <VList
        ref={list}
        keepMounted={selectedRows}
        data={blocks}
        itemSize={Math.max(MIN_BLOCK_HEIGHT, (HEIGHT_PER_UNIT * text.length) / blocks.length)}
        tabIndex={0}
        role="document"
        onScroll={notePlace}
        {...endKeys}
        className={styles.list}
        data-testid={`${idPrefix}-scroll`}
      >
        {({ start, end }, index) => (
          <div
            key={start}
            className={styles.block}
            data-first={index === 0 || undefined}
            data-last={index === blocks.length - 1 || undefined}
          >
            <p className={styles.text} data-row={index} data-testid={`${idPrefix}-text`}>
              {/* With one line end more, or an empty last line takes no room. */}
              <MarkedText
                text={`${text.slice(start, end)}\n`}
                marks={[...(ownMarks.get(index) ?? []), ...(highlighted.get(index) ?? [])]}
              />
            </p>
            {clipped && index === blocks.length - 1 && (
              <Text as="p" variant="footnote" className={styles.clipped}>
                {strings.filePreviewClipped}
              </Text>
            )}
          </div>
        )}
      </VList>
      <div className={styles.buttons}>
        <FileButton
          icon="selectAll"
          label={strings.selectText}
          hint={strings.selectTextHint}
          testID={`${idPrefix}-select-text`}
          onPress={selectText}
        />
        {onExport && (
          <FileButton
            icon="download"
            label={strings.documentExportMarkdown}
            testID={`${idPrefix}-export-markdown`}
            onPress={() =>
              onExport({ ...source, marks: normalizeMarks([...source.marks, ...highlights], text) })
            }
          />
        )}
      </div>
      {selecting && excerpts && (
        <LazyView
          of={excerpts}
          onMissing={() => setSelecting(null)}
          source={selecting.source}
          onMark={({ start, end }) => toggle({ start: start + selecting.from, end: end + selecting.from })}
          onDerive={(excerpt, title) => deriveAssetExcerpt({ assetId, excerpt, title })}
          onLeave={onLeave}
        />
      )}
    </div>
  );
}
