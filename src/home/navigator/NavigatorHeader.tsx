/*
 * Lays out the controls above the deck and keeps no state of its own. The query comes in as a prop
 * and goes back out through its change callback, both from typing and from the clear button, which
 * sends an empty string. The filter's props pass straight through to the menu.
 */
import { MorphGlassPill } from "@/design/controls/MorphGlassPill";
import { NativeGlassButton } from "@/design/controls/NativeGlassButton";
import { SearchField } from "@/message/search/SearchField";
import { useAppLanguage } from "@/strings/useAppLanguage";
import { ConversationFilterMenu, type ConversationFilterMenuProps } from "../header/ConversationFilterMenu";
import styles from "./navigator.module.css";

/**
 * The picked props are gathered by the rest parameter and spread onto the menu, so a name added to
 * this list reaches the menu without a change in the body.
 */
interface NavigatorHeaderProps extends Pick<ConversationFilterMenuProps, "filter" | "counts" | "onSelect"> {
  /**
   * Compared untrimmed with the empty string: a single space already brings up the clear button.
   */
  query: string;
  /**
   * Disables only the button for a new conversation; searching, filtering and closing stay
   * possible meanwhile.
   */
  busy: boolean;
  onQueryChange: (query: string) => void;
  onCreate: () => void;
  onClose: () => void;
}

/** The filter, the search by title with the button for a new conversation, and the way out. */
export function NavigatorHeader({
  query,
  busy,
  onQueryChange,
  onCreate,
  onClose,
  ...filterMenu
}: NavigatorHeaderProps) {
  const { strings } = useAppLanguage();
  return (
    <>
      <ConversationFilterMenu {...filterMenu} />
      <MorphGlassPill className={styles.pill} style={{ borderRadius: 28 }}>
        <div className={styles.well}>
          <SearchField
            value={query}
            aria-label={strings.searchConversationTitles}
            placeholder={strings.searchTitlesPlaceholder}
            data-testid="spatial-title-search"
            onChangeText={onQueryChange}
          />
          {query !== "" && (
            <NativeGlassButton
              appearance="plain"
              symbol="close"
              label={strings.clearSearch}
              onPress={() => onQueryChange("")}
            />
          )}
          <div data-one-tap>
            <NativeGlassButton
              appearance="plain"
              symbol="plus"
              label={strings.newConversation}
              disabled={busy}
              testID="spatial-create"
              onPress={onCreate}
            />
          </div>
        </div>
      </MorphGlassPill>
      <NativeGlassButton
        symbol="close"
        label={strings.closeConversationNavigator}
        testID="spatial-close"
        onPress={onClose}
      />
    </>
  );
}
