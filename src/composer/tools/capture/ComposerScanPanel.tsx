/*
 * Gathers scanned pages in a strip and imports them as one batch. Pages come from the live camera
 * through `takePage` or from the system's picker through `choose`, and both add them to the `scan`
 * store, which also holds the flags for a running import and a picture being taken. The store
 * outlives the panel, so what is local here is only the picker's progress, the last failure and a
 * counter for names. `importPages` passes the held pages on, and they leave the store as they
 * arrive.
 */
import { useRef, useState } from "react";
import { ActivityIndicator } from "@/design/controls/ActivityIndicator";
import { Icon } from "@/design/icons/Icon";
import { NativeControlIcon } from "@/design/icons/NativeControlIcon";
import { Pressable } from "@/design/Pressable";
import { Text } from "@/design/Text";
import { clamp } from "@/lib/clamp";
import { useStore } from "@/lib/useStore";
import { chosenMedia } from "@/media/import/pickedMedia";
import type { ScanPage } from "@/media/tray/keptPages";
import { useAppLanguage, useWebTexts } from "@/strings/useAppLanguage";
import { scanTexts } from "@/strings/web/scan";
import { GalleryButton, GlassIconButton, PanelBar } from "../PanelButtons";
import { PhotoThumbnail } from "../PhotoThumbnail";
import type { PanelProps } from "../toolsProps";
import { usePanelImport } from "../usePanelImport";
import { usePreview } from "../usePreview";
import { CameraBody, CameraNote, Shutter } from "./CameraViews";
import styles from "./capture.module.css";
import type { ScannedPages } from "./scannedPages";
import { SCAN_MAX_PAGES, scanDocumentPages, scanPage } from "./scanPages";
import { useCamera } from "./useCamera";

interface ComposerScanPanelProps extends PanelProps {
  /**
   * Owned by the caller and kept by conversation, so a panel that is opened again finds its
   * earlier pages.
   */
  scan: ScannedPages;
  /** How many more attachments the message can take. */
  room: number;
  onSystemCamera(): void;
}

interface PageButtonProps {
  page: ScanPage;
  /**
   * Counted from 1 for the person; the test identifier counts from 0.
   */
  place: number;
  disabled: boolean;
  onRemove(): void;
}

/** A new page scrolls into the strip's view. */
const reveal = (element: HTMLElement | null) =>
  element?.parentElement?.scrollTo({ left: element.offsetLeft });

/**
 * A tap removes the page. Its number is only its position: with three pages, removing the second
 * turns the third into number 2.
 */
function PageButton({ page, place, disabled, onRemove }: PageButtonProps) {
  const { strings } = useAppLanguage();
  // The key is built from the page's id and not from its position, so a preview stays with its
  // page when the numbers shift.
  const preview = usePreview(`scan:${page.id}`, page.read);
  return (
    <Pressable
      ref={reveal}
      className={styles.page}
      label={`${strings.scanPage} ${place}`}
      hint={strings.scanPageRemoveHint}
      disabled={disabled}
      onPress={onRemove}
      testID={`scan-page-${place - 1}`}
    >
      <PhotoThumbnail preview={preview} />
      <Text variant="label" cap={1} className={styles.badge}>
        {place}
      </Text>
    </Pressable>
  );
}

/** Collects pages from the camera or from the picker, and imports them together. */
export function ComposerScanPanel({ scan, room, onSystemCamera, ...panel }: ComposerScanPanelProps) {
  const { active, onBack } = panel;
  const { strings } = useAppLanguage();
  const { choosePages, choosePagesHint } = useWebTexts(scanTexts);
  const { pages, importing: busy, shot } = useStore(scan);
  const [choosing, setChoosing] = useState(false);
  const [failed, setFailed] = useState(false);
  // Serves only to name the shots "Scan 1.jpg", "Scan 2.jpg" and so on. It starts over with each
  // mount, and picked files are numbered by their own position, so names can repeat; pages are
  // told apart by `id`.
  const shots = useRef(0);
  const camera = useCamera(active, "back");
  const importMedia = usePanelImport(panel);
  // A `room` of 3 gives 3, a `room` of 25 gives 10, and a negative one gives 0.
  const limit = clamp(room, 0, SCAN_MAX_PAGES);
  // More pages than the limit are possible, since kept pages stay when `room` shrinks; hence `>=`.
  const full = pages.length >= limit;
  // `busy` alone locks the strip and the shutter, because an import works on the pages held when
  // it began. `working` adds a picture being taken, which must also hold back the back button and
  // the import.
  const working = busy || shot !== null;

  function addShot(picture: Blob) {
    shots.current += 1;
    // The store cuts off what exceeds the limit, so a shot that arrives when the pages are already
    // full is not added.
    scan.add([scanPage(picture, shots.current)], limit);
  }

  // `shoot` marks the picture as pending for as long as the capture lasts. If the pages are
  // dropped meanwhile, `isWanted` turns false and the picture is thrown away, which still counts
  // as a success and shows no failure note.
  async function takePage() {
    setFailed(false);
    const take = (isWanted: () => boolean) =>
      camera.capture("off", (picture) => isWanted() && addShot(picture));
    setFailed(!(await scan.shoot(take)));
  }

  async function choose() {
    // The buttons in `CameraBody` aren't disabled while the picker is open, so a second tap has to
    // be stopped here.
    if (choosing || full) return;
    setChoosing(true);
    setFailed(false);
    // Nothing may be awaited before this call: a browser opens its file picker only in answer to a
    // person's action.
    const outcome = await scanDocumentPages();
    // `limit` dates from the tap, but `add` counts the pages present when it runs. With a limit of
    // 3 and 2 pages held, picking 4 adds only the first.
    if (outcome.status === "pages") scan.add(outcome.pages, limit);
    // A canceled picker is not a failure: no note appears and the pages stay as they were.
    setFailed(outcome.status === "failed");
    setChoosing(false);
  }

  // Each page is dropped from the store as it arrives, and the store is emptied once the whole
  // batch answers true. If 2 of 3 pages arrive and the batch answers false, the third stays in the
  // strip for another try.
  const importPages = () =>
    scan.import((held) =>
      importMedia(
        held.map((page) => ({
          name: page.name,
          // The page is read only when the import asks for it, not when the list is built.
          resolve: async () => chosenMedia(await page.read(), page.name).resolve(),
          onArrival: () => scan.drop(page),
        })),
      ),
    );

  // A limit of 0 means the message itself has no room left; otherwise the collected pages have
  // used up the limit.
  const fullNote = limit === 0 ? strings.galleryTrayFull : strings.galleryLimitReached;
  return (
    <section className={styles.panel} aria-label={strings.scanDocument} data-testid="scan-panel">
      <div className={pages.length > 0 && !camera.usable ? styles.aboveStrip : "fill"}>
        <CameraBody
          camera={camera}
          name="scan"
          label={strings.scanDocument}
          whenRefused={!full && <GalleryButton title={choosePages} hint={choosePagesHint} onPress={choose} />}
          whenBroken={
            <>
              {!full && <GalleryButton primary title={choosePages} hint={choosePagesHint} onPress={choose} />}
              <GalleryButton title={strings.useSystemCamera} onPress={onSystemCamera} />
            </>
          }
        />
      </div>
      {camera.usable && (
        <>
          <div className={styles.guide} data-testid="scan-guide">
            <span />
            <span />
            <span />
            <span />
          </div>
          <GlassIconButton
            className={styles.systemScan}
            label={choosePages}
            hint={choosePagesHint}
            disabled={busy || choosing || full}
            onPress={choose}
            testID="scan-system"
          >
            {choosing ? <ActivityIndicator size={22} /> : <NativeControlIcon name="photos" size={22} />}
          </GlassIconButton>
        </>
      )}
      {failed && <CameraNote text={strings.scanFailed} place={{ top: 70 }} testID="scan-failed" />}
      {full && !failed && !busy && active && (
        <CameraNote text={fullNote} place={{ top: camera.usable ? 70 : 12 }} testID="scan-full" />
      )}
      {pages.length > 0 && (
        <div className={styles.strip} data-testid="scan-strip">
          {pages.map((page, index) => (
            <PageButton
              key={page.id}
              page={page}
              place={index + 1}
              disabled={busy}
              onRemove={() => scan.drop(page)}
            />
          ))}
        </div>
      )}
      <PanelBar backDisabled={working} backTestID="scan-back" onBack={onBack}>
        <Shutter
          label={strings.scanAddPage}
          disabled={busy || full || !camera.canCapture}
          aria-busy={working}
          onPress={takePage}
          testID="scan-shutter"
        >
          <Icon name="plus" size={24} />
        </Shutter>
        <GlassIconButton
          label={busy ? strings.mediaCopying : `${strings.galleryImport} ${pages.length}`}
          disabled={working || pages.length === 0}
          onPress={importPages}
          testID="scan-import"
        >
          {busy ? <ActivityIndicator size={22} /> : <Icon name="check" size={22} />}
          {pages.length > 0 && (
            <Text variant="headline" cap={1.3} style={{ fontVariantNumeric: "tabular-nums" }}>
              {pages.length}
            </Text>
          )}
        </GlassIconButton>
      </PanelBar>
    </section>
  );
}
