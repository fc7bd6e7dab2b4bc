import { Pressable } from "@/design/Pressable";
import { useStore } from "@/lib/useStore";
import { MediaFace } from "@/media/tiles/MediaFace";
import { uniformRadii } from "@/media/tiles/mediaGrid";
import { presentNoon } from "@/platform/presentDay";
import type { SearchResult } from "@/repositories/client";
import { useAppLanguage } from "@/strings/useAppLanguage";
import { describeSearchResult } from "../results";
import { hitKey } from "../searchState";
import type { MediaResultGroup } from "./items";
import styles from "./SearchResults.module.css";

const FACE = { width: 108, height: 108, radii: uniformRadii(14), mark: 30 };

interface MediaCarouselProps {
  group: MediaResultGroup;
  onOpen: (result: SearchResult) => void;
}

/** The media hits of one conversation, side by side. */
export function MediaCarousel({ group, onOpen }: MediaCarouselProps) {
  const { strings, tag } = useAppLanguage();
  const now = useStore(presentNoon);
  return (
    <div className={styles.carousel} data-testid={`search-media-carousel-${group.conversationId}`}>
      {group.results.map(
        (result) =>
          result.media && (
            <Pressable
              key={hitKey(result)}
              className={styles.tile}
              label={describeSearchResult(result, now, strings, tag)}
              hint={strings.openMessageResultHint}
              onPress={() => onOpen(result)}
            >
              <MediaFace asset={result.media.asset} {...FACE} />
            </Pressable>
          ),
      )}
    </div>
  );
}
