/*
 * Shows the photo library as a grid, lets several items be selected in order and hands them over
 * for import. The loader supplies the list, and after a listing the selection is pruned to what
 * the library still has. The selection lives under `selectionKey` outside the component, and the
 * panel works with only as much of it as there is room for. One button serves two ends: it imports
 * when something is selected and opens the system's picker when nothing is.
 */
import { useEffect, useState } from "react";
import { AdaptiveNumericText } from "@/design/AdaptiveNumericText";
import { Icon } from "@/design/icons/Icon";
import { Text } from "@/design/Text";
import { MAX_MESSAGE_ASSETS } from "@/domain";
import { clamp } from "@/lib/clamp";
import { useStore } from "@/lib/useStore";
import { photoLibrary } from "@/media/library/photoLibrary";
import { appState } from "@/platform/appState";
import { systemTimers } from "@/platform/timers";
import { useAppLanguage } from "@/strings/useAppLanguage";
import { GlassIconButton, PanelBar } from "../PanelButtons";
import type { PanelProps } from "../toolsProps";
import type { Preview } from "../usePreview";
import { GalleryGrid } from "./GalleryGrid";
import { GalleryPeek } from "./GalleryPeek";
import { GalleryTile } from "./GalleryTile";
import styles from "./gallery.module.css";
import { createGalleryLoader } from "./galleryLoader";
import { gallerySelection } from "./gallerySelection";

interface ComposerPhotoGalleryProps extends PanelProps {
  /** How many more attachments the message can take. */
  room: number;
  /** Under it the selection is remembered. It stays the same for the panel's life. */
  selectionKey: string;
  onSystemPicker(): void;
}

const COUNT_WIDTH = 24;

/** The newest photos and videos, of which several are selected in order and imported. */
export function ComposerPhotoGallery({
  room,
  selectionKey,
  onSystemPicker,
  active,
  onImport,
  onImported,
  onBack,
}: ComposerPhotoGalleryProps) {
  const { strings } = useAppLanguage();
  // The selection and the loader are made once, on the first render; a later change of
  // `selectionKey` would go unnoticed.
  const [selection] = useState(() => gallerySelection(selectionKey));
  const [loader] = useState(() =>
    createGalleryLoader({
      library: photoLibrary,
      appState,
      timers: systemTimers,
      // Items deleted from the library must not remain selected, or the count would include files
      // that can't be shown or imported.
      onListed: () => selection.keepOnly(photoLibrary.has),
    }),
  );
  // What `activate` returns becomes the effect's cleanup, so it runs when the panel turns inactive
  // or unmounts.
  useEffect(() => (active ? loader.activate() : undefined), [active, loader]);
  const state = useStore(loader.state);
  // Letting go only sets `leaving`; the peek stays mounted for its fade and is cleared by
  // `onLeft`. The end of a hold is matched by id, so a tile released late can't close the peek of
  // another.
  const [peek, setPeek] = useState<{ id: string; preview: Preview; leaving: boolean } | null>(null);

  const limit = clamp(room, 0, MAX_MESSAGE_ASSETS);
  // If 5 items are selected and `room` falls to 3, the first 3 count. The other 2 stay remembered
  // and return if there is room again.
  const selected = useStore(selection).slice(0, limit);
  const count = selected.length;
  // Also true with no room at all, since 0 >= 0.
  const full = count >= limit;

  // The list is built before the selection is emptied. The import isn't awaited, so `onImported`
  // is called while files may still be on their way.
  function confirm() {
    const chosen = selected.map((item) => ({
      name: item.filename,
      // Looks the file up only when the import asks for it.
      resolve: () => photoLibrary.resolve(item),
    }));
    void onImport(chosen);
    // Clears everything, including selected items beyond the limit.
    selection.keepOnly(() => false);
    onImported();
  }

  const action = count > 0 ? `${strings.galleryImport} ${count}` : strings.galleryAllPhotos;
  // A tile's `place` is its position in the selection counted from 1. For an unselected tile
  // `findIndex` gives -1, so its `place` is 0.
  return (
    <section
      className="fill"
      aria-label={strings.photos}
      aria-description={state.limited ? strings.galleryLimited : undefined}
      data-testid="composer-photo-gallery"
    >
      <GalleryGrid
        loader={loader}
        state={state}
        tile={(item, index) => (
          <GalleryTile
            key={item.id}
            item={item}
            index={index}
            place={selected.findIndex(({ id }) => id === item.id) + 1}
            full={full}
            onToggle={() => selection.toggle(item, limit)}
            onPeek={(preview) => setPeek({ id: item.id, preview, leaving: false })}
            onPeekEnd={() =>
              setPeek((shown) => (shown?.id === item.id ? { ...shown, leaving: true } : shown))
            }
          />
        )}
      />
      <PanelBar backTestID="gallery-back" onBack={onBack}>
        {full && active && (
          <Text
            variant="footnote"
            cap={1.3}
            role="status"
            className={styles.limit}
            testID="gallery-limit-note"
          >
            {limit === 0 ? strings.galleryTrayFull : strings.galleryLimitReached}
          </Text>
        )}
        <GlassIconButton
          label={action}
          hint={count > 0 ? strings.galleryImportHint : undefined}
          onPress={count > 0 ? confirm : onSystemPicker}
          testID="gallery-confirm"
        >
          <Icon name={count > 0 ? "check" : "plus"} size={22} />
          {count > 0 && <AdaptiveNumericText variant="headline" value={String(count)} width={COUNT_WIDTH} />}
        </GlassIconButton>
      </PanelBar>
      {peek && (
        <GalleryPeek
          key={peek.id}
          preview={peek.preview}
          leaving={peek.leaving}
          onLeft={() => setPeek(null)}
        />
      )}
    </section>
  );
}
