/*
 * Lays the library's items out in rows of three and asks the loader for more before the end is
 * reached. `GalleryGrid` picks by status between the rows, a spinner and a notice with a way
 * forward. `Rows` draws only the rows near the view, and takes each tile from the caller's `tile`
 * function, so it knows nothing of selection.
 */
import { type ReactNode, useEffect, useRef } from "react";
import { Virtualizer } from "virtua";
import { ActivityIndicator } from "@/design/controls/ActivityIndicator";
import { classes } from "@/design/css";
import { useLatestCallback } from "@/lib/useLatestCallback";
import type { PhotoLibraryItem } from "@/media/library/libraryReader";
import { nextFrame } from "@/platform/idle";
import { useAppLanguage } from "@/strings/useAppLanguage";
import { showPermissionNote } from "@/surfaces/permissionNote";
import { GalleryButton, PanelNotice } from "../PanelButtons";
import styles from "./gallery.module.css";
import type { GalleryLoader, GalleryState } from "./galleryLoader";

/**
 * Must match the number of columns the row style lays out.
 */
const COLUMNS = 3;
/**
 * The virtualizer works with this height until it has measured a row; twice as much is kept
 * rendered beyond the view.
 */
const ROW_HEIGHT_GUESS = 125;
/** Most folders are read sooner. */
const LATE_MS = 800;
/** In heights of the grid. */
const NEXT_PAGE_WITHIN = 1.5;

/**
 * Needs an entry for each status besides "ready" and "loading". "denied" and "blocked" share a
 * text and differ only in the button.
 */
const WHY_NONE = {
  denied: "galleryDenied",
  blocked: "galleryDenied",
  unavailable: "mediaUnavailable",
  failed: "mediaProviderUnavailable",
} as const;

interface GalleryGridProps {
  loader: GalleryLoader;
  state: GalleryState;
  tile(item: PhotoLibraryItem, index: number): ReactNode;
}

function Rows({ loader, state, tile }: GalleryGridProps) {
  const { strings } = useAppLanguage();
  const { items, loadingMore, listing, moved } = state;
  const pane = useRef<HTMLDivElement>(null);
  // Each row is known by the index of its first item: 7 items give 0, 3 and 6, and the last row
  // holds a single tile. `first + column` restores the item's index in the whole list.
  const rows = Array.from({ length: Math.ceil(items.length / COLUMNS) }, (_, row) => row * COLUMNS);

  const readOnNearEnd = useLatestCallback(() => {
    if (!pane.current) return;
    const { scrollHeight, scrollTop, clientHeight } = pane.current;
    // With a pane 600 high, the next page is asked for once less than 900 remains below the view.
    // A list too short to scroll has 0 left and asks at once. Scrolling can call this many times,
    // and whether a page is already being read is left to the loader.
    if (scrollHeight - scrollTop - clientHeight < clientHeight * NEXT_PAGE_WITHIN) void loader.next();
  });
  // After a reload a page may bring nothing new, and then no scroll would ask for the next.
  useEffect(() => nextFrame(readOnNearEnd), [readOnNearEnd, state]);

  return (
    <div ref={pane} className={classes(styles.grid, moved && styles.moved)} onScroll={readOnNearEnd}>
      {listing && (
        <div className={styles.listing}>
          <ActivityIndicator label={strings.galleryLoading} delayMs={LATE_MS} size={28} />
        </div>
      )}
      <Virtualizer data={rows} itemSize={ROW_HEIGHT_GUESS} bufferSize={2 * ROW_HEIGHT_GUESS}>
        {(first) => (
          <div key={first} className={styles.row}>
            {items.slice(first, first + COLUMNS).map((item, column) => tile(item, first + column))}
          </div>
        )}
      </Virtualizer>
      {loadingMore && (
        <div className={styles.more}>
          <ActivityIndicator label={strings.galleryLoading} />
        </div>
      )}
    </div>
  );
}

/** The tiles, or why there are none. */
export function GalleryGrid(props: GalleryGridProps) {
  const { strings } = useAppLanguage();
  const { status, items } = props.state;
  // An empty library is a normal result, so it gets a text but no button to retry.
  if (status === "ready")
    return items.length > 0 ? <Rows {...props} /> : <PanelNotice text={strings.galleryEmpty} />;
  if (status === "loading") {
    return (
      <PanelNotice>
        <ActivityIndicator label={strings.galleryLoading} size={28} />
      </PanelNotice>
    );
  }
  // Only "blocked" leads to the permission note; the other statuses, "denied" among them, can be
  // tried again.
  return (
    <PanelNotice text={strings[WHY_NONE[status]]}>
      {status === "blocked" ? (
        <GalleryButton title={strings.settings} onPress={() => showPermissionNote("photos")} />
      ) : (
        <GalleryButton title={strings.retry} onPress={props.loader.retry} />
      )}
    </PanelNotice>
  );
}
