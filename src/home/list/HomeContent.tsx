/*
 * Picks what fills the home below its header: the list when the status is "content", else one
 * centered notice. The status, the filter and the tag's result together decide which notice.
 * Creating and retrying are only passed up, so the owner's next props bring the change on screen.
 * The remaining props belong to HomeList, and of these a notice needs just the top inset.
 */
import type { ReactNode } from "react";
import { ActivityIndicator } from "@/design/controls/ActivityIndicator";
import { NativeGlassButton } from "@/design/controls/NativeGlassButton";
import { floatingBottom } from "@/design/floatingBottom";
import { Text } from "@/design/Text";
import { spacing } from "@/design/theme/tokens";
import { useStore } from "@/lib/useStore";
import { safeAreaInsets } from "@/platform/window";
import { useUnlessDamaged } from "@/shell/recovery/damagedNotebook";
import { useAppLanguage, useWebStrings } from "@/strings/useAppLanguage";
import { SearchNotice } from "../search/SearchNotice";
import type { ListStatus } from "./conversationList";
import styles from "./HomeContent.module.css";
import { HomeList, type HomeListProps } from "./HomeList";
import type { ConversationFilter } from "./views";

interface ComposeProps {
  creating: boolean;
  onCreateConversation: () => void;
}

interface HomeContentProps extends HomeListProps, ComposeProps {
  status: ListStatus;
  filter: ConversationFilter;
  /** There are conversations under the filter, but the chosen tag leaves none of them. */
  noneTagged: boolean;
  /**
   * Called by the retry button after a failed load; the list itself doesn't get it.
   */
  onRefresh: () => void;
}

/**
 * While a conversation is being created the button is busy and disabled, so that a second press
 * can't start another.
 */
function ComposeButton({ creating, onCreateConversation }: ComposeProps) {
  const { strings } = useAppLanguage();
  // The selector reduces the insets to the one number that is needed here.
  const bottom = useStore(safeAreaInsets, (insets) => floatingBottom(insets.bottom, spacing.lg));
  return (
    <div className={styles.compose} style={{ bottom }}>
      <NativeGlassButton
        symbol="plus"
        label={creating ? strings.creatingConversation : strings.startNewConversation}
        busy={creating}
        disabled={creating}
        onPress={onCreateConversation}
      />
    </div>
  );
}

function Welcome({ creating, onCreateConversation }: ComposeProps) {
  const { strings } = useAppLanguage();
  return (
    <>
      <Text as="h2" variant="title">
        {strings.emptyHomeTitle}
      </Text>
      <Text as="p" color="textSecondary" className={styles.explanation}>
        {strings.emptyHomeBody}
      </Text>
      <NativeGlassButton
        symbol="plus"
        appearance="filled"
        title={strings.newConversation}
        label={strings.newConversation}
        busy={creating}
        disabled={creating}
        onPress={onCreateConversation}
      />
    </>
  );
}

/**
 * useUnlessDamaged is a hook, although it is called within the markup, so it must not move behind
 * a condition.
 */
function LoadFailed({ onRefresh }: Pick<HomeContentProps, "onRefresh">) {
  const { strings } = useAppLanguage();
  return (
    <>
      <Text as="h2" variant="title" selectable>
        {strings.loadFailed}
      </Text>
      <Text as="p" color="textSecondary" className={styles.explanation} selectable>
        {useUnlessDamaged(strings.loadFailedBody)}
      </Text>
      <NativeGlassButton symbol="forward" title={strings.retry} label={strings.retry} onPress={onRefresh} />
    </>
  );
}

/** The list, or what stands in its place while there is none. */
export function HomeContent({
  status,
  filter,
  noneTagged,
  creating,
  onCreateConversation,
  onRefresh,
  ...list
}: HomeContentProps) {
  // Both hooks stand above the early return, since a change of status must not change which hooks
  // run.
  const { strings } = useAppLanguage();
  const web = useWebStrings();
  // Another filter is another list, which begins at its top.
  if (status === "content") return <HomeList key={filter} {...list} />;

  const compose = { creating, onCreateConversation };
  // The order of the cases matters. Loading and errors come before any word about emptiness, and
  // noneTagged is asked before the filter: else a tag without matches under "all" would show the
  // welcome to someone who has conversations.
  let notice: ReactNode;
  if (status === "loading") {
    notice = (
      <ActivityIndicator
        label={strings.loadingConversations}
        size={28}
        color="var(--color-accent)"
        delayMs={300}
      />
    );
  } else if (status === "error") {
    notice = <LoadFailed onRefresh={onRefresh} />;
  } else if (noneTagged) {
    notice = <SearchNotice title={strings.noResults} advice={web.tryAnotherFilter} />;
  } else if (filter === "all") {
    notice = <Welcome {...compose} />;
  } else {
    // Left for "pinned" and "archived" when they hold nothing.
    notice = (
      <Text as="p" color="textSecondary">
        {filter === "pinned" ? strings.noPinnedConversations : strings.noArchivedConversations}
      </Text>
    );
  }
  // The floating button shows during loading and after a failure, except under "archived". An
  // empty home goes without it, as Welcome has a button of its own.
  return (
    <div className={styles.centered} style={{ paddingTop: list.topContentInset }}>
      {notice}
      {status !== "empty" && filter !== "archived" && <ComposeButton {...compose} />}
    </div>
  );
}
