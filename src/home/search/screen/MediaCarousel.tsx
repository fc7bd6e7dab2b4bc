import { NativeControlIcon } from "@/design/icons/NativeControlIcon";
import { Pressable } from "@/design/Pressable";
import type { SearchResult } from "@/repositories/client";
import { useAppLanguage } from "@/strings/useAppLanguage";
import { describeSearchResult, searchResultIcon } from "../results";
import { hitKey } from "../searchState";
import type { MediaResultGroup } from "./items";
import styles from "./SearchResults.module.css";

/** Attachments aren't drawn yet, so a tile shows the sign of its kind. */
function MediaFaceStandIn({ result }: { result: SearchResult }) {
  return <NativeControlIcon name={searchResultIcon(result)} size={30} />;
}

interface MediaCarouselProps {
  group: MediaResultGroup;
  onOpen: (result: SearchResult) => void;
}

/** The media hits of one conversation, side by side. */
export function MediaCarousel({ group, onOpen }: MediaCarouselProps) {
  const { strings, tag } = useAppLanguage();
  return (
    <div className={styles.carousel} data-testid={`search-media-carousel-${group.conversationId}`}>
      {group.results
        .filter((result) => result.media)
        .map((result) => (
          <Pressable
            key={hitKey(result)}
            className={styles.tile}
            label={describeSearchResult(result, undefined, strings, tag)}
            hint={strings.openMessageResultHint}
            onPress={() => onOpen(result)}
          >
            <MediaFaceStandIn result={result} />
          </Pressable>
        ))}
    </div>
  );
}
