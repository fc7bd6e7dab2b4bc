import type { OrvellineDatabase } from "./open";

type SearchRepository = Omit<OrvellineDatabase["search"], "within">;

/** The answer to a search that never ran because its caller has asked a newer one since. */
export class SearchSupersededError extends Error {
  override name = "SearchSupersededError";
  constructor() {
    super("a newer search has replaced this one");
  }
}

/**
 * The worker serves nothing else during a search, so fast typing would pile them up in front of a save.
 * Searches that differ only in their query come from one caller: one of them runs, and of those that
 * wait only the newest stays.
 */
export function dropSupersededSearches(search: SearchRepository): SearchRepository {
  const lanes = new Map<string, Promise<unknown>>();

  function inLane<Answer>(caller: unknown[], run: () => Promise<Answer>): Promise<Answer> {
    const key = JSON.stringify(caller);
    const isNewest = (): boolean => lanes.get(key) === settled;
    const runIfNewest = () => (isNewest() ? run() : Promise.reject(new SearchSupersededError()));
    const answer = lanes.get(key)?.then(runIfNewest) ?? run();
    const settled: Promise<unknown> = answer.catch(() => {}).then(() => isNewest() && lanes.delete(key));
    lanes.set(key, settled);
    return answer;
  }

  return {
    ...search,
    searchGlobal: (query, options) => inLane([options], () => search.searchGlobal(query, options)),
    findInConversation: (id, query, filter) =>
      inLane([id, filter], () => search.findInConversation(id, query, filter)),
    searchConversation: (id, query, options) =>
      inLane([id, options], () => search.searchConversation(id, query, options)),
  };
}
