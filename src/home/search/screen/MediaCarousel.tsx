/*
 * Draws one conversation's media hits as a row of square tiles that scrolls sideways. The group
 * comes ready from the list's items, and a pressed tile hands its hit to `onOpen`. Each tile is
 * labelled with the same sentence that describes the hit elsewhere.
 */
import { Virtualizer } from "virtua";
import { Pressable } from "@/design/Pressable";
import { spacing } from "@/design/theme/tokens";
import { useStore } from "@/lib/useStore";
import { MediaFace } from "@/media/tiles/MediaFace";
import { uniformRadii } from "@/media/tiles/mediaGrid";
import { useFocusedRow } from "@/message/search/arrowKeys";
import { presentNoon } from "@/platform/presentDay";
import type { SearchResult } from "@/repositories/client";
import { useAppLanguage } from "@/strings/useAppLanguage";
import { describeSearchResult } from "../results";
import { hitKey } from "../searchState";
import type { MediaResultGroup } from "./items";
import styles from "./SearchResults.module.css";

/**
 * The height of the carousel and the expected width of a tile are both reckoned from this, so they
 * follow when it changes.
 */
const SIDE = 108;
const FACE = { width: SIDE, height: SIDE, radii: uniformRadii(14), mark: 30 };

interface MediaCarouselProps {
  group: MediaResultGroup;
  onOpen: (result: SearchResult) => void;
}

/** The media hits of one conversation, side by side; only the tiles near the window are mounted. */
export function MediaCarousel({ group, onOpen }: MediaCarouselProps) {
  const { strings, tag } = useAppLanguage();
  const now = useStore(presentNoon);
  // Both parts count by position in `group.results`. The wrapper that takes `rowProps` is
  // therefore drawn even for a hit without media, which leaves its place empty but keeps the
  // indexes in step.
  const { keepMounted, rowProps } = useFocusedRow();
  return (
    <div
      className={styles.carousel}
      style={{ height: SIDE + 2 * spacing.xs }}
      data-testid={`search-media-carousel-${group.conversationId}`}
    >
      <Virtualizer
        horizontal
        data={group.results}
        itemSize={SIDE + spacing.sm}
        startMargin={spacing.lg}
        keepMounted={keepMounted}
      >
        {(result, index) => (
          <div key={hitKey(result)} {...rowProps(index)}>
            {result.media && (
              <Pressable
                className={styles.tile}
                label={describeSearchResult(result, now, strings, tag)}
                hint={strings.openMessageResultHint}
                onPress={() => onOpen(result)}
              >
                <MediaFace asset={result.media.asset} {...FACE} />
              </Pressable>
            )}
          </div>
        )}
      </Virtualizer>
    </div>
  );
}
