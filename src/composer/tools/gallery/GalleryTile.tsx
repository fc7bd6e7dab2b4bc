/*
 * Draws one tile of the photo library grid, with a video's length and the place in the selection
 * laid over the thumbnail. The tile keeps no selection itself: `place` and `full` come in as
 * props, and a press only reports through `onToggle`. A long press hands the preview that the tile
 * already holds to `onPeek`, while the end of a press, a leaving pointer or a lost focus calls
 * `onPeekEnd`.
 */
import { classes } from "@/design/css";
import { feelPress, feelSelection } from "@/design/haptics";
import { Pressable } from "@/design/Pressable";
import { Text } from "@/design/Text";
import { useReduceMotion } from "@/design/useReduceMotion";
import type { PhotoLibraryItem } from "@/media/library/libraryReader";
import { photoLibrary } from "@/media/library/photoLibrary";
import { useAppLanguage } from "@/strings/useAppLanguage";
import { PhotoThumbnail } from "../PhotoThumbnail";
import { type Preview, usePreview } from "../usePreview";
import styles from "./gallery.module.css";

const PEEK_AFTER_MS = 280;

interface GalleryTileProps {
  item: PhotoLibraryItem;
  index: number;
  /** In the selection, from 1; 0 when it isn't selected. */
  place: number;
  /** Nothing more can be selected. */
  full: boolean;
  onToggle(): void;
  onPeek(preview: Preview): void;
  /**
   * Also runs when no peek was opened, because an ordinary press, a passing pointer and a blur end
   * here too.
   */
  onPeekEnd(): void;
}

/**
 * Cuts to whole seconds and has no hours: 65,900 ms becomes 65 seconds and so "1:05", and a full
 * hour reads "60:00". A missing duration counts as 0.
 */
function videoLength(durationMs = 0): string {
  const seconds = Math.floor(durationMs / 1000);
  return `${Math.floor(seconds / 60)}:${String(seconds % 60).padStart(2, "0")}`;
}

export function GalleryTile({ item, index, place, full, onToggle, onPeek, onPeekEnd }: GalleryTileProps) {
  const { strings } = useAppLanguage();
  const moves = !useReduceMotion();
  const preview = usePreview(item.id, () => photoLibrary.file(item));
  const selected = place > 0;
  // A selected tile stays enabled when the selection is full, since pressing it is how room is
  // made again.
  const dimmed = full && !selected;
  const length = item.mediaType === "video" ? videoLength(preview?.duration) : null;
  return (
    <Pressable
      className={classes(
        styles.tile,
        selected && styles.selected,
        dimmed && styles.dimmed,
        moves && styles.moves,
      )}
      label={
        length ? `${strings.galleryVideo} ${index + 1}, ${length}` : `${strings.galleryPhoto} ${index + 1}`
      }
      hint={strings.gallerySelectionHint}
      aria-pressed={selected}
      disabled={dimmed}
      onPress={() => {
        feelSelection();
        onToggle();
      }}
      delayLongPress={PEEK_AFTER_MS}
      onLongPress={() => {
        // Without a preview there is nothing to peek at, so the long press gives no haptic
        // feedback either.
        if (!preview) return;
        feelPress();
        onPeek(preview);
      }}
      onPressOut={onPeekEnd}
      // A right click and the menu key open the peek without a press whose end could close it.
      onPointerLeave={onPeekEnd}
      onBlur={onPeekEnd}
      testID={`gallery-asset-${index}`}
    >
      <PhotoThumbnail preview={preview} />
      {length && preview && (
        <Text variant="label" cap={1.3} className={styles.length}>
          {length}
        </Text>
      )}
      {selected && (
        <Text variant="footnoteStrong" cap={1} className={styles.place}>
          {place}
        </Text>
      )}
    </Pressable>
  );
}
