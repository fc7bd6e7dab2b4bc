/*
 * Supplies the two messages that stand in for missing results: one for a deck without cards, one
 * for a title search that failed. Both leave the retry to their owner and only pick and show the
 * text.
 */
import { ActivityIndicator } from "@/design/controls/ActivityIndicator";
import { NativeGlassButton } from "@/design/controls/NativeGlassButton";
import { Text } from "@/design/Text";
import { useUnlessDamaged } from "@/shell/recovery/damagedNotebook";
import { useAppLanguage } from "@/strings/useAppLanguage";
import type { ConversationFilter } from "../list/views";
import styles from "./navigator.module.css";

/**
 * Maps each filter to the name of a string; the literal types let it index the strings directly.
 */
const EMPTY_TEXTS = {
  all: "emptyHomeTitle",
  pinned: "noPinnedConversations",
  archived: "noArchivedConversations",
} as const;

interface EmptyDeckProps {
  /**
   * Loading wins over the text, a failure over the reason, and a search over the filter. The retry
   * button depends on the failure alone, so it also stands beside the spinner if both are set.
   */
  loading: boolean;
  failed: boolean;
  searched: boolean;
  filter: ConversationFilter;
  onRetry: () => void;
}

/** Says why there are no cards. */
export function EmptyDeck({ loading, failed, searched, filter, onRetry }: EmptyDeckProps) {
  const { strings } = useAppLanguage();
  const reason = searched ? strings.noResults : strings[EMPTY_TEXTS[filter]];
  return (
    <div className={styles.empty}>
      {loading ? (
        <ActivityIndicator label={strings.loadingConversations} size={28} color="var(--color-accentText)" />
      ) : (
        <Text as="p" role="status">
          {failed ? strings.loadFailed : reason}
        </Text>
      )}
      {failed && <NativeGlassButton title={strings.retry} label={strings.retry} onPress={onRetry} />}
    </div>
  );
}

export function SearchFailure({ onRetry }: { onRetry: () => void }) {
  const { strings } = useAppLanguage();
  // The text passes through this hook first; the retry button below is drawn whatever comes back.
  const searchFailed = useUnlessDamaged(strings.searchFailed);
  return (
    <div className={styles.failure}>
      <Text as="p" variant="footnote" role="status">
        {searchFailed}
      </Text>
      <NativeGlassButton
        title={strings.retry}
        label={strings.retry}
        testID="spatial-search-retry"
        onPress={onRetry}
      />
    </div>
  );
}
