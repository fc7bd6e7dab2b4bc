/*
 * Shows the items of a search in one scrolling, virtualized list and asks for more messages as its
 * end comes near. The search state and the recent conversations are flattened into keyed items,
 * and each kind of item has its own way of being drawn. The keys also let the list find a row
 * again when the items change, so that its place on screen can be held. A new question goes back
 * to the top instead. When there are no items, a notice or a spinner stands in.
 */
import { type RefObject, useEffect, useLayoutEffect, useRef } from "react";
import { Virtualizer, type VirtualizerHandle } from "virtua";
import { watchUserScroll } from "@/conversation/timeline/scroll/userScroll";
import { ActivityIndicator } from "@/design/controls/ActivityIndicator";
import { usePressedRows } from "@/design/usePressedRows";
import { useSaidAtRest } from "@/design/useSaidAtRest";
import { useFocusedRow } from "@/message/search/arrowKeys";
import { keyboard } from "@/platform/keyboard/keyboard";
import type { ConversationRowVM, SearchResult } from "@/repositories/client";
import { useAppLanguage, useWebStrings } from "@/strings/useAppLanguage";
import { ConversationRow } from "../../row/ConversationRow";
import { describeCount, titleHitOf } from "../results";
import { SearchNotice } from "../SearchNotice";
import { SearchResultRow } from "../SearchResultRow";
import { hitCount, type SearchState } from "../searchState";
import type { Search } from "../useSearch";
import { type SearchItem, searchItems } from "./items";
import { MediaCarousel } from "./MediaCarousel";
import styles from "./SearchResults.module.css";

/** How near the end the next page is asked for, in heights of the list. */
const PAGING_REACH = 0.4;
/**
 * A first guess for rows that aren't measured yet; their real height replaces it once they are
 * mounted.
 */
const USUAL_ROW_HEIGHT = 90;

interface RowProps {
  embedded: boolean;
  onOpen: (result: SearchResult) => void;
}

interface SearchResultsProps extends RowProps {
  search: Search;
  recent: readonly ConversationRowVM[];
}

function Item({ item, embedded, onOpen }: RowProps & { item: SearchItem }) {
  const { strings } = useAppLanguage();
  switch (item.kind) {
    case "hit":
      return <SearchResultRow result={item.result} onPress={onOpen} />;
    case "media":
      return <MediaCarousel group={item.group} onOpen={onOpen} />;
    case "conversation": {
      const { conversation: row, key } = item;
      // The item's key, `browse:` and the conversation's id, becomes the hit's `documentId`.
      const open = () => onOpen(titleHitOf(row, key, row.title ?? ""));
      return <ConversationRow conversation={row} card={embedded} onPress={open} />;
    }
    case "heading":
      return (
        <div className={styles.heading}>
          <h2 className="one-line">{item.title}</h2>
          {item.count !== undefined && <span className={styles.fact}>{item.count}</span>}
          {item.archived && <span className={styles.fact}>{strings.archived}</span>}
        </div>
      );
  }
}

function SearchPlaceholder({ status, slow, marked, media }: SearchState) {
  const { strings } = useAppLanguage();
  const web = useWebStrings();
  if (status === "no-filters") return <SearchNotice advice={strings.noSearchFilters} />;
  if (status === "empty") {
    return (
      <SearchNotice
        title={strings.noResults}
        advice={marked || media ? web.tryAnotherFilter : web.tryAnotherWord}
      />
    );
  }
  // Any other status draws nothing. A failed search is told by the screen, above this list.
  return status === "loading" && slow && <Spinner label={strings.searching} />;
}

function Spinner({ label }: { label: string }) {
  return (
    <div className={styles.spinner}>
      <ActivityIndicator label={label} size={24} />
    </div>
  );
}

function isNearEnd(list: HTMLElement | null): boolean {
  // What is left from the upper edge down is compared with 1.4 heights. A list 600 high with 3000
  // of content is near its end from a `scrollTop` of 2160 on; one with 840 or less is so from the
  // start.
  return list !== null && list.scrollHeight - list.scrollTop <= (1 + PAGING_REACH) * list.clientHeight;
}

/**
 * The row at the upper edge of a list that was scrolled stays there when others come or go above it, unless the person
 * is moving the list: an iPhone ends the glide when the position is written.
 */
function useHeldRow(list: RefObject<HTMLElement | null>, items: readonly SearchItem[]) {
  const rows = useRef<VirtualizerHandle>(null);
  // The items of the last layout, needed to tell which row stood at an index before the change.
  const drawn = useRef(items);
  const moves = useRef(false);
  useEffect(() => {
    if (!list.current) return;
    const note = (now: boolean) => () => {
      moves.current = now;
    };
    return watchUserScroll(list.current, { onStart: note(true), onEnd: note(false) });
  }, [list]);
  useLayoutEffect(() => {
    const before = drawn.current;
    // Stored before the early returns, so that the next change is compared with the latest items
    // even if this one moved nothing.
    drawn.current = items;
    // A list at its very top stays there, which lets new hits come into view.
    if (!rows.current || !list.current?.scrollTop || moves.current) return;
    // The virtualizer keeps sizes by index and hasn't measured the changed rows yet, so this index
    // still fits the old items.
    const index = rows.current.findItemIndex(list.current.scrollTop);
    const next = items.findIndex(({ key }) => key === before[index]?.key);
    // The row is gone or hasn't moved, so there is nothing to make up for.
    if (next < 0 || next === index) return;
    // If the row went from index 5 at 450 to index 6 at 540, the list scrolls by 90. A relative
    // step keeps the part of the row that was already cut off.
    list.current.scrollBy(0, rows.current.getItemOffset(next) - rows.current.getItemOffset(index));
  }, [list, items]);
  return rows;
}

/** The list under the search field; only the rows near the window are mounted. */
export function SearchResults({ search, recent, ...row }: SearchResultsProps) {
  const { strings } = useAppLanguage();
  const list = useRef<HTMLDivElement>(null);
  const { keepMounted, rowProps } = useFocusedRow();
  const { query, filters, includeArchived, marked, media, status, messages, loadMoreMessages } = search;
  // The held row and the virtualizer must both get this array, since they exchange indexes into
  // it.
  const items = usePressedRows(list, searchItems(search, recent, strings));
  const rows = useHeldRow(list, items);
  useSaidAtRest(
    status === "results" ? filters : null,
    describeCount(hitCount(search), search.hasMoreMessages, strings),
  );

  // Another question is read from its best answer on.
  useLayoutEffect(() => void list.current?.scrollTo(0, 0), [query, filters, includeArchived, marked, media]);
  // A page that doesn't fill the list leaves nothing to scroll.
  useEffect(() => {
    // Runs again for each new array of messages, so pages follow one another until the list is
    // long enough. Without a first message no further page is asked for.
    if (messages.length > 0 && isNearEnd(list.current)) void loadMoreMessages();
  }, [messages, loadMoreMessages]);

  // The status element at the end stays mounted even when it is empty, because screen readers
  // announce changes inside a live region that is already there.
  return (
    <div
      ref={list}
      className={styles.list}
      data-testid="search-results"
      data-arrow-list
      onScroll={({ currentTarget }) => isNearEnd(currentTarget) && loadMoreMessages()}
      onTouchMove={() => keyboard.dismiss()}
    >
      <Virtualizer ref={rows} data={items} itemSize={USUAL_ROW_HEIGHT} keepMounted={keepMounted}>
        {(item, index) => (
          <div key={item.key} className={styles.item} {...rowProps(index)}>
            <Item item={item} {...row} />
          </div>
        )}
      </Virtualizer>
      {search.loadingMoreMessages && status !== "error" && <Spinner label={strings.loadingMoreMessages} />}
      <div role="status">{items.length === 0 && <SearchPlaceholder {...search} />}</div>
    </div>
  );
}
