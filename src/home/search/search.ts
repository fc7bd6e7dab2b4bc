import { diagnostics } from "@/diagnostics/diagnostics";
import type { SearchEntityType } from "@/domain";
import { createGeneration } from "@/lib/generation";
import { createStore } from "@/lib/store";
import { systemTimers, type Timers } from "@/platform/timers";
import { type DatabaseClient, type SearchResult, SearchSupersededError } from "@/repositories/client";
import {
  asksFor,
  hasSubject,
  hitCount,
  INITIAL_SEARCH_STATE,
  LONG_PAGE,
  MESSAGE_RESULT_PAGE,
  NO_HITS,
  requestFor,
  SEARCH_SLOW_MS,
  type SearchHits,
  type SearchMark,
  type SearchState,
  type SearchTerms,
  typeCount,
  withPage,
} from "./searchState";

export type SearchSource = Pick<DatabaseClient["search"], "searchGlobal">;
export type SearchOperations = ReturnType<typeof createSearch>["operations"];

const EMPTIED_BY_FILTER = {
  conversation_title: { conversations: [] },
  message_text: { messages: [], hasMoreMessages: false },
  draft_text: { drafts: [] },
} satisfies Record<SearchEntityType, Partial<SearchState>>;

const isAskable = (terms: SearchTerms) => hasSubject(terms) && typeCount(terms) > 0;

type Page = readonly SearchResult[];
const isFull = (page: Page, limit = MESSAGE_RESULT_PAGE) => page.length === limit;

/** One search of the whole notebook. An answer that a later change has overtaken changes nothing. */
export function createSearch(repository: SearchSource, debounceMs: number, timers: Timers = systemTimers) {
  const state = createStore(INITIAL_SEARCH_STATE);
  const now = state.getSnapshot;
  const update = (change: Partial<SearchState>) => state.set({ ...now(), ...change });
  const generation = createGeneration();
  let cancelDebounce = () => {};
  let cancelSlow = () => {};
  /** What found the hits that are shown; the field may hold a newer text by now. */
  let shownTerms: SearchTerms = now();

  function clearTimers(): void {
    cancelDebounce();
    cancelSlow();
  }

  function stop(): void {
    clearTimers();
    generation.cancel();
  }

  function searchAfterDebounce(): void {
    clearTimers();
    cancelDebounce = timers.after(debounceMs, () => void search());
  }

  async function findAll(terms: SearchTerms) {
    const stopTimer = diagnostics.startTimer("search_query_ms");
    const find = (type: SearchEntityType) =>
      asksFor(terms, type) ? repository.searchGlobal(terms.query, requestFor(terms, type)) : [];
    const [conversations, messages, drafts] = await Promise.all([
      find("conversation_title"),
      find("message_text"),
      find("draft_text"),
    ]);
    const hits = { conversations, messages, drafts };
    stopTimer({ results: hitCount(hits), types: typeCount(terms) });
    return hits;
  }

  const readPage = (terms: SearchTerms, before: Page, limit = MESSAGE_RESULT_PAGE) =>
    repository.searchGlobal(terms.query, {
      ...requestFor(terms, "message_text"),
      limit,
      cursor: before.at(-1)?.cursor,
    });

  function show(terms: SearchTerms, hits: SearchHits): void {
    cancelSlow();
    shownTerms = terms;
    update({ ...hits, status: hitCount(hits) > 0 ? "results" : "empty", slow: false });
  }

  async function search({ silent = false } = {}): Promise<void> {
    const isCurrent = generation.next();
    cancelSlow();
    if (!silent) {
      update({ status: "loading", slow: false });
      cancelSlow = timers.after(SEARCH_SLOW_MS, () => update({ slow: true }));
    }
    const terms = now();
    /** The length of a list that this search renews: a shorter one would lose the reader's place. */
    const standing = () => (shownTerms.query === terms.query ? now().messages.length : 0);
    try {
      const hits = await findAll(terms);
      let page: Page = hits.messages;
      let more = isFull(page);
      // Media are grouped by conversation, and any page may add to the first group.
      const goesOn = () => isCurrent() && more && (terms.media || hits.messages.length < standing());
      if (goesOn()) {
        // What stands there stays until the whole answer has come.
        const first = { ...hits, hasMoreMessages: true, loadingMoreMessages: true };
        show(terms, standing() > 0 ? now() : first);
      }
      while (goesOn()) {
        page = await readPage(terms, page, LONG_PAGE);
        more = isFull(page, LONG_PAGE);
        hits.messages = withPage(hits.messages, page);
      }
      if (isCurrent()) show(terms, { ...hits, hasMoreMessages: more, loadingMoreMessages: false });
    } catch (error) {
      if (!isCurrent()) return;
      // Another screen's search has taken this one's turn: nothing failed, it just never ran.
      if (error instanceof SearchSupersededError) return searchAfterDebounce();
      cancelSlow();
      update({ status: "error", slow: false, loadingMoreMessages: false });
    }
  }

  /** For a change after which the hits that are shown would be wrong. */
  function startOver(change: Partial<SearchTerms>): void {
    stop();
    const terms = { ...now(), ...change };
    const status = isAskable(terms) ? "loading" : hasSubject(terms) ? "no-filters" : "idle";
    update({ ...change, ...NO_HITS, status, slow: false });
    if (status === "loading") void search();
  }

  const withMessagesOn = (on: boolean) => (on ? { ...now().filters, message_text: true } : now().filters);

  const operations = {
    setQuery(query: string): void {
      if (!query.trim() || typeCount(now()) === 0) {
        startOver({ query });
      } else {
        update({ query, status: "typing", slow: false });
        searchAfterDebounce();
      }
    },

    setFilter(type: SearchEntityType, on: boolean): void {
      if (now().filters[type] === on) return;
      const filters = { ...now().filters, [type]: on };
      if (!isAskable({ ...now(), filters })) {
        startOver({ filters });
        return;
      }
      clearTimers();
      update({ filters, ...(!on && EMPTIED_BY_FILTER[type]) });
      void search({ silent: hitCount(now()) > 0 });
    },

    setIncludeArchived(includeArchived: boolean): void {
      if (includeArchived !== now().includeArchived) startOver({ includeArchived });
    },

    setMarked(marked: SearchMark | null): void {
      if (marked !== now().marked) startOver({ marked, filters: withMessagesOn(marked !== null) });
    },

    setMedia(media: boolean): void {
      if (media !== now().media) startOver({ media, filters: withMessagesOn(media) });
    },

    retry(): void {
      if (isAskable(now())) void search();
    },

    /** Searches again without showing it, for data that changed underneath. */
    refresh(): void {
      const { status } = now();
      if (isAskable(now()) && status !== "typing" && status !== "loading") void search({ silent: true });
    },

    /** Appends the next page, if there is one and none is on its way. A failure only ends the paging. */
    async loadMoreMessages(): Promise<void> {
      const { filters, messages, hasMoreMessages, loadingMoreMessages, status } = now();
      if (!filters.message_text || !hasMoreMessages || loadingMoreMessages || status !== "results") return;
      const isCurrent = generation.current();
      update({ loadingMoreMessages: true });
      const page = await readPage(shownTerms, messages).catch(() => []);
      // A silent search that was under way already may have replaced the list which this page continues.
      if (!isCurrent() || now().messages !== messages) return;
      update({
        messages: withPage(messages, page),
        hasMoreMessages: isFull(page),
        loadingMoreMessages: false,
      });
    },
  };

  return { state, operations, stop };
}
