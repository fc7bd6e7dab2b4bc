/*
 * Puts the search field, the filter chips, the error notice and the list of results together into
 * one screen. One search object holds the query, the filters and the results, and the parts read
 * it and change it through its setters. While nothing is searched, the list gets the recent
 * conversations instead. Both sources listen to the same events and are told whether the screen is
 * active. A chosen hit leaves through `onOpenResult`, after the keyboard is dismissed.
 */
import { useEffect, useLayoutEffect, useRef } from "react";
import { screenAtRest } from "@/design/banner/banners";
import { MorphGlassPill } from "@/design/controls/MorphGlassPill";
import { NativeGlassButton } from "@/design/controls/NativeGlassButton";
import { classes, css } from "@/design/css";
import { Text } from "@/design/Text";
import type { DomainEventBus } from "@/domain";
import { useLatestCallback } from "@/lib/useLatestCallback";
import { useStore } from "@/lib/useStore";
import { moveByArrowKeys } from "@/message/search/arrowKeys";
import { SearchField } from "@/message/search/SearchField";
import { keyboard } from "@/platform/keyboard/keyboard";
import { safeAreaInsets } from "@/platform/window";
import type { SearchResult } from "@/repositories/client";
import { useUnlessDamaged } from "@/shell/recovery/damagedNotebook";
import { useAppLanguage } from "@/strings/useAppLanguage";
import type { SearchSource } from "../search";
import { useSearch } from "../useSearch";
import { SearchFilterBar } from "./SearchFilterBar";
import { SearchResults } from "./SearchResults";
import styles from "./SearchScreen.module.css";
import { type BrowseSource, useBrowseRows } from "./useBrowseRows";

interface SearchScreenProps {
  repository: SearchSource;
  /** Gives the conversations that are listed while nothing is searched. */
  conversationList?: BrowseSource;
  events: DomainEventBus;
  /** No other screen covers this one. */
  active?: boolean;
  /**
   * A recent conversation arrives here too, as a title hit whose `messageId` is null.
   */
  onOpenResult: (result: SearchResult) => void;
  /** Without it there is no button that closes the screen. */
  onClose?: () => void;
  /** It stands inside the home's entry bar. */
  embedded?: boolean;
}

/** Searches titles, messages and drafts of the whole notebook. */
export function SearchScreen({
  repository,
  conversationList,
  events,
  active = true,
  onOpenResult,
  onClose,
  embedded = false,
}: SearchScreenProps) {
  const { strings } = useAppLanguage();
  const searchFailed = useUnlessDamaged(strings.searchFailed);
  const insets = useStore(safeAreaInsets);
  const field = useRef<HTMLInputElement>(null);
  // The one owner of the search's state. A second call elsewhere would make a separate search that
  // the field doesn't drive.
  const search = useSearch(repository, events, active);
  // Without a `conversationList` this is empty, and so is the list until something is searched.
  const recent = useBrowseRows(conversationList, events, active);

  // A banner that stands already moves below the field and the filters, and back.
  useEffect(() => {
    screenAtRest.emit();
    return () => screenAtRest.emit();
  }, []);

  // `preventScroll` keeps the browser from scrolling the page to bring the field into view.
  const focusField = useLatestCallback(() => field.current?.focus({ preventScroll: true }));
  // The callback keeps its identity, so this runs when the screen mounts and not on later renders.
  // As a layout effect it sets the focus before the first paint.
  useLayoutEffect(focusField, [focusField]);
  const open = useLatestCallback((result: SearchResult) => {
    keyboard.dismiss();
    onOpenResult(result);
  });

  // Inside the entry bar the insets are left out. Otherwise the top one becomes padding here, and
  // the bottom one is passed down to the styles as a custom property.
  const { top, bottom } = embedded ? { top: 0, bottom: 0 } : insets;
  // Key presses bubble up to this element, so the arrow keys are handled in one place for the
  // field, the chips and the rows.
  return (
    <search
      className={classes(styles.screen, !embedded && styles.opaque)}
      style={css({ paddingTop: top, "--bottom-inset": `${bottom}px` })}
      onKeyDown={moveByArrowKeys}
    >
      {/* Outside a section, the header would count as that of the whole page. */}
      <section>
        <header>
          <div className={styles.header}>
            <MorphGlassPill className={styles.pill}>
              <SearchField
                ref={field}
                value={search.query}
                placeholder={strings.searchShort}
                onChangeText={search.setQuery}
              />
              {search.query !== "" && (
                <NativeGlassButton
                  symbol="close"
                  appearance="plain"
                  size="composer"
                  label={strings.clearSearch}
                  onPress={() => {
                    // An empty query removes this button, and the focus would be lost with it; the
                    // next line gives it back to the field.
                    search.setQuery("");
                    focusField();
                  }}
                />
              )}
            </MorphGlassPill>
            {onClose && (
              <NativeGlassButton
                className={embedded ? undefined : styles.back}
                symbol={embedded ? "close" : "back"}
                label={embedded ? strings.closeHomeEntry : strings.back}
                testID="search-close"
                onPress={onClose}
              />
            )}
          </div>
          <SearchFilterBar search={search} />
        </header>
      </section>
      <div role="status">
        {search.status === "error" && (
          <div className={styles.failure}>
            <Text variant="callout" color="danger">
              {searchFailed}
            </Text>
            <NativeGlassButton title={strings.retry} label={strings.retry} onPress={search.retry} />
          </div>
        )}
      </div>
      <SearchResults search={search} recent={recent} embedded={embedded} onOpen={open} />
    </search>
  );
}
