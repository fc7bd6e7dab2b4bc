/*
 * Draws the search panel and joins its parts: the field and the tabs change the query and the
 * filter, the search state answers with hits, and a virtualized list shows them as rows. The
 * number of loaded hits sets the panel's height, which is also reported to the parent. Scrolling
 * asks for another page once less than two screens of content lie below the visible part, and
 * leaves it to `loadMore` to ignore calls while a page is on its way.
 */
import { useLayoutEffect, useRef } from "react";
import { Virtualizer } from "virtua";
import { classes } from "@/design/css";
import { Icon } from "@/design/icons/Icon";
import { useViewport } from "@/design/layers/viewport";
import { Pressable } from "@/design/Pressable";
import { useKeyboardHeight } from "@/design/panes/useKeyboardHeight";
import { Text } from "@/design/Text";
import { usePressedRows } from "@/design/usePressedRows";
import { CONVERSATION_SEARCH_FILTERS, type ConversationSearchFilter } from "@/domain";
import { moveByArrowKeys, useFocusedRow } from "@/message/search/arrowKeys";
import { SearchField } from "@/message/search/SearchField";
import { keyboard } from "@/platform/keyboard/keyboard";
import type { Asset } from "@/repositories/client";
import { countText } from "@/strings/counts";
import type { StringKey } from "@/strings/table";
import { useAppLanguage } from "@/strings/useAppLanguage";
import { TabStrip } from "../TabStrip";
import { HitRow } from "./HitRow";
import { COUNT_LINE, ROW, searchPanelHeight } from "./panelHeight";
import styles from "./RevealSearchPanel.module.css";
import { useConversationSearch } from "./useConversationSearch";

/**
 * `satisfies` turns a filter without a label into a type error, yet keeps the exact keys, so that
 * they can index `strings`.
 */
const REVEAL_FILTER_LABELS = {
  all: "revealFilterAll",
  photos: "revealFilterPhotos",
  videos: "revealFilterVideos",
  links: "revealFilterLinks",
  docs: "revealFilterDocs",
  favorite: "revealFilterFavorites",
  pin: "revealFilterPinned",
} satisfies Record<ConversationSearchFilter, StringKey>;

/**
 * Keyed by the search's status and read only while there are no hits. That is why "done" maps to
 * the text for an empty result.
 */
const WITHOUT_HITS = {
  idle: "revealSearchPrompt",
  searching: "revealSearchSearching",
  done: "revealSearchEmpty",
  error: "revealSearchFailed",
} as const;

/** Where the next page is asked for. */
const isNearEnd = ({ scrollHeight, scrollTop, clientHeight }: HTMLElement) =>
  scrollHeight - scrollTop < 3 * clientHeight;

interface RevealSearchPanelProps {
  conversationId: string;
  /** The conversation's attachments by their id. */
  assets: ReadonlyMap<string, Asset>;
  /** The smallest height that the panel may take. */
  floor: number;
  /**
   * Runs in a layout effect, so the parent hears of a new height before the browser paints it. It
   * is called on mount, too, and again when the callback itself changes, so pass one that keeps
   * its identity.
   */
  onHeightChange(height: number): void;
  onOpenMessage(messageId: string): void;
  onClose(): void;
}

/** The search inside one conversation: a field, its filters, and hits that lead to their messages. */
export function RevealSearchPanel(props: RevealSearchPanelProps) {
  const { conversationId, assets, floor, onHeightChange, onOpenMessage, onClose } = props;
  const { strings } = useAppLanguage();
  const search = useConversationSearch(conversationId);
  const { query, setQuery, filter, setFilter, loadMore } = search;
  const list = useRef<HTMLDivElement>(null);
  // `hits` holds the pages that are loaded, `further` what was found beyond them. The status line
  // adds both: 60 loaded and 70 further hits are announced as 130.
  const { hits, further, status } = usePressedRows(list, search);
  const viewport = useViewport();
  const keyboardHeight = useKeyboardHeight();
  const room = { windowHeight: viewport.height, top: viewport.insets.top, keyboardHeight, floor };
  // Only loaded hits count. In a window of 800 with an inset of 40, no keyboard and no floor,
  // seven hits take 7 * 64 + 26 + 100 + 12 = 586, while eight would need 650 and get the limit of
  // 600.
  const height = searchPanelHeight(hits.length, room);
  useLayoutEffect(() => onHeightChange(height), [height, onHeightChange]);

  const field = useRef<HTMLInputElement>(null);
  // Without `preventScroll` the browser could scroll the page to bring the field into view while
  // the panel is being placed.
  useLayoutEffect(() => field.current?.focus({ preventScroll: true }), []);

  // The virtualizer removes rows that scroll out of view. Those in `keepMounted` stay, because
  // removing the element that has the focus would lose it.
  const { keepMounted, rowProps } = useFocusedRow();
  // Another question is read from its best answer on.
  useLayoutEffect(() => void list.current?.scrollTo(0, 0), [query, filter]);

  // Stays true while a newer search runs over old hits, so their count remains in place of the
  // searching text, and touches that move over the list still dismiss the keyboard.
  const found = hits.length > 0;
  const tabs = CONVERSATION_SEARCH_FILTERS.map((id) => {
    const label = strings[REVEAL_FILTER_LABELS[id]];
    return { id, label, content: label, testID: `reveal-search-filter-${id}` };
  });

  return (
    <search
      className={styles.panel}
      style={{ height }}
      onKeyDown={moveByArrowKeys}
      data-testid="reveal-search"
    >
      <div className={styles.header}>
        <div className={styles.field}>
          <SearchField
            ref={field}
            value={query}
            onChangeText={setQuery}
            placeholder={strings.searchShort}
            aria-label={strings.revealSearchPlaceholder}
          />
          {query !== "" && (
            <Pressable
              label={strings.revealSearchClear}
              hitSlop={10}
              onPress={() => {
                // Under "all" this empties the list at once; under another filter it starts a new
                // search for what that filter covers.
                setQuery("");
                // The clear button disappears with the text, so the focus goes back to the field
                // for further typing.
                field.current?.focus({ preventScroll: true });
              }}
            >
              <Icon name="close" size={16} />
            </Pressable>
          )}
        </div>
        <Pressable className={styles.close} onPress={onClose} testID="reveal-search-close">
          {strings.revealSearchClose}
        </Pressable>
      </div>
      <TabStrip
        label={strings.revealSearchFilters}
        tabs={tabs}
        selected={filter}
        onSelect={setFilter}
        className={styles.filters}
      />
      <div
        ref={list}
        className={styles.body}
        onScroll={({ currentTarget }) => isNearEnd(currentTarget) && void loadMore()}
        onTouchMove={() => found && keyboard.dismiss()}
        data-arrow-list
      >
        <Text
          role="status"
          variant={found ? "footnote" : "callout"}
          color="textSecondary"
          cap={1.4}
          className={found ? styles.count : styles.notice}
        >
          {found
            ? countText(strings, "results", hits.length + further.length)
            : strings[WITHOUT_HITS[status]]}
        </Text>
        <Virtualizer data={hits} itemSize={ROW} startMargin={COUNT_LINE} keepMounted={keepMounted}>
          {(hit, index) => (
            <div
              key={`${hit.messageId} ${hit.id}`}
              className={classes(index > 0 && styles.parted)}
              {...rowProps(index)}
            >
              <HitRow hit={hit} assets={assets} onOpenMessage={onOpenMessage} />
            </div>
          )}
        </Virtualizer>
      </div>
    </search>
  );
}
