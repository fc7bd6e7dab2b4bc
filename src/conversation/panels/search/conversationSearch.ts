import type { ConversationSearchFilter } from "@/domain";
import { createGeneration } from "@/lib/generation";
import { createStore } from "@/lib/store";
import { systemTimers, type Timers } from "@/platform/timers";
import type { ConversationSearchItem, DatabaseClient } from "@/repositories/client";

export const REVEAL_SEARCH_DEBOUNCE_MS = 200;
const REVEAL_SEARCH_LIMIT = 60;

export type ConversationSearchSource = Pick<DatabaseClient["search"], "searchConversation">;

export interface ConversationSearchState {
  query: string;
  filter: ConversationSearchFilter;
  /** Those of the last answer, also while a newer search runs. */
  hits: ConversationSearchItem[];
  status: "idle" | "searching" | "done" | "error";
}

/** The search inside one conversation. Every filter but "all" lists what it covers, also without a query. */
export function createConversationSearch(
  repository: ConversationSearchSource,
  conversationId: string,
  timers: Timers = systemTimers,
) {
  const state = createStore<ConversationSearchState>({ query: "", filter: "all", hits: [], status: "idle" });
  const update = (change: Partial<ConversationSearchState>) =>
    state.set({ ...state.getSnapshot(), ...change });
  const generation = createGeneration();
  let cancelDebounce = () => {};

  function stop(): void {
    cancelDebounce();
    generation.cancel();
  }

  async function search(): Promise<void> {
    const isCurrent = generation.current();
    const { query, filter } = state.getSnapshot();
    try {
      const options = { filter, limit: REVEAL_SEARCH_LIMIT };
      const hits = await repository.searchConversation(conversationId, query, options);
      if (isCurrent()) update({ hits, status: "done" });
    } catch {
      // The panel says that it failed.
      if (isCurrent()) update({ hits: [], status: "error" });
    }
  }

  function change(terms: Partial<ConversationSearchState>): void {
    stop();
    const { query, filter } = { ...state.getSnapshot(), ...terms };
    if (filter === "all" && query.trim() === "") {
      update({ ...terms, hits: [], status: "idle" });
    } else {
      update({ ...terms, status: "searching" });
      cancelDebounce = timers.after(REVEAL_SEARCH_DEBOUNCE_MS, () => void search());
    }
  }

  return {
    state,
    stop,
    setQuery: (query: string) => change({ query }),
    setFilter: (filter: ConversationSearchFilter) => change({ filter }),
  };
}
