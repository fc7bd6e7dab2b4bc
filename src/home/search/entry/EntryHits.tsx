/*
 * Shows the few best hits for the query, with a status area below them for the hint, the empty
 * notice and the retry button. topHits picks the rows and usePressedRows may hold them back, so
 * what follows counts the rows on screen and not those just found.
 */
import { useLayoutEffect, useRef } from "react";
import { Pressable } from "@/design/Pressable";
import { usePressedRows } from "@/design/usePressedRows";
import { useSaidAtRest } from "@/design/useSaidAtRest";
import type { ConversationRowVM, SearchResult } from "@/repositories/client";
import { useAppLanguage, useWebStrings } from "@/strings/useAppLanguage";
import { describeCount } from "../results";
import { SearchNotice } from "../SearchNotice";
import { SearchResultRow } from "../SearchResultRow";
import { hitCount, hitKey } from "../searchState";
import type { Search } from "../useSearch";
import styles from "./panels.module.css";
import { topHits } from "./topHits";

interface EntryHitsProps {
  search: Search;
  conversations: readonly ConversationRowVM[];
  onOpen: (result: SearchResult) => void;
}

/** The best few hits, above the bar's field. */
export function EntryHits({ search, conversations, onOpen }: EntryHitsProps) {
  const { strings, tag } = useAppLanguage();
  const web = useWebStrings();
  const list = useRef<HTMLDivElement>(null);
  const { query, status } = search;
  // What a failed search leaves standing are the hits of another query.
  const found = status === "error" ? [] : topHits(search, conversations, strings.untitled, tag);
  // Rows under a finger stay where they are until it lifts; then the newly found ones take over.
  const hits = usePressedRows(list, found);
  // Only a new query scrolls back to the top. Fresh hits for the same query leave the position
  // alone.
  useLayoutEffect(() => void list.current?.scrollTo(0, 0), [query]);
  // The status "empty" counts too, because topHits can add untitled conversations that the search
  // itself did not find.
  const rests = hits.length > 0 && (status === "results" || status === "empty");
  useSaidAtRest(rests ? query : null, describeCount(hits.length, hitCount(search) > hits.length, strings));

  // The status element is there from the first render and only its content changes, as a live
  // region needs in order to be announced.
  return (
    <div ref={list} className={styles.hits} data-testid="home-search-results" data-arrow-list>
      {hits.map((hit) => (
        <SearchResultRow key={hitKey(hit)} result={hit} onPress={onOpen} />
      ))}
      <div role="status" className={styles.status}>
        {query.trim() === "" && <SearchNotice advice={strings.homeSearchHint} />}
        {status === "empty" && hits.length === 0 && (
          <SearchNotice title={strings.noResults} advice={web.tryAnotherWord} />
        )}
        {status === "error" && (
          <Pressable className={styles.retry} onPress={search.retry}>
            {strings.retry}
          </Pressable>
        )}
      </div>
    </div>
  );
}
