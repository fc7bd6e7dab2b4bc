import type { ConversationSearchFilter } from "@/domain";
import { createGeneration } from "@/lib/generation";
import { createStore } from "@/lib/store";
import { systemTimers, type Timers } from "@/platform/timers";
import type { ConversationHit, ConversationSearchItem, DatabaseClient } from "@/repositories/client";

export const REVEAL_SEARCH_DEBOUNCE_MS = 200;
const PAGE = 60;

export type ConversationSearchSource = Pick<
  DatabaseClient["search"],
  "findInConversation" | "searchConversation"
>;

export interface ConversationSearchState {
  query: string;
  filter: ConversationSearchFilter;
  /** Those of the last answer, also while a newer search runs. */
  hits: readonly ConversationSearchItem[];
  /** What follows after these hits. It was found with them, so a change since then moves no page. */
  further: readonly ConversationHit[];
  status: "idle" | "searching" | "done" | "error";
}

const NO_HITS = { hits: [], further: [] };

/** The search inside one conversation. Every filter but "all" lists what it covers, also without a query. */
export function createConversationSearch(
  repository: ConversationSearchSource,
  conversationId: string,
  timers: Timers = systemTimers,
) {
  const state = createStore<ConversationSearchState>({
    query: "",
    filter: "all",
    ...NO_HITS,
    status: "idle",
  });
  const update = (change: Partial<ConversationSearchState>) =>
    state.set({ ...state.getSnapshot(), ...change });
  const generation = createGeneration();
  let cancelDebounce = () => {};
  let loadingMore = false;
  /** An answer is to come, and a change since its search began has outdated it. */
  let awaited = false;
  let outdated = false;

  function stop(): void {
    awaited = false;
    cancelDebounce();
    generation.cancel();
  }

  const read = (query: string, hits: readonly ConversationHit[]) =>
    repository.searchConversation(conversationId, query, { hits });

  async function search(): Promise<void> {
    const isCurrent = generation.current();
    const { query, filter } = state.getSnapshot();
    outdated = false;
    try {
      const found = await repository.findInConversation(conversationId, query, filter);
      const { status, hits: shown } = state.getSnapshot();
      // A list that is renewed stays as long as it was, or its reader's place would be lost.
      const count = status === "searching" ? PAGE : Math.max(PAGE, shown.length);
      const hits = isCurrent() ? await read(query, found.slice(0, count)) : [];
      if (isCurrent()) update({ hits, further: found.slice(count), status: "done" });
    } catch {
      // The panel says that it failed.
      if (isCurrent()) update({ ...NO_HITS, status: "error" });
    }
    if (!isCurrent()) return;
    awaited = false;
    if (outdated) searchSoon();
  }

  function searchSoon(): void {
    stop();
    awaited = true;
    cancelDebounce = timers.after(REVEAL_SEARCH_DEBOUNCE_MS, () => void search());
  }

  /** For messages that have changed. What is shown stays until the new answer. */
  function refresh(): void {
    if (state.getSnapshot().status === "idle") return;
    // An answer that each change put off wouldn't come while many follow each other.
    if (awaited) outdated = true;
    else searchSoon();
  }

  /** Appends the next page, if there is one and none is on its way. After a failure the next scroll tries again. */
  async function loadMore(): Promise<void> {
    const { query, hits, further, status } = state.getSnapshot();
    if (loadingMore || further.length === 0 || status !== "done") return;
    const isCurrent = generation.current();
    loadingMore = true;
    const page = await read(query, further.slice(0, PAGE)).catch(() => null);
    loadingMore = false;
    // A refresh may have renewed the list that this page continues.
    if (page && isCurrent() && state.getSnapshot().hits === hits)
      update({ hits: [...hits, ...page], further: further.slice(PAGE) });
  }

  function change(terms: Partial<ConversationSearchState>): void {
    const { query, filter } = { ...state.getSnapshot(), ...terms };
    if (filter === "all" && query.trim() === "") {
      stop();
      update({ ...terms, ...NO_HITS, status: "idle" });
    } else {
      update({ ...terms, status: "searching" });
      searchSoon();
    }
  }

  return {
    state,
    stop,
    refresh,
    loadMore,
    setQuery: (query: string) => change({ query }),
    setFilter: (filter: ConversationSearchFilter) => change({ filter }),
  };
}
