import { useEffect, useMemo } from "react";
import { useStore } from "@/lib/useStore";
import { createSearch, type SearchOperations, type SearchSource } from "./search";
import { SEARCH_DEBOUNCE_MS, type SearchState } from "./searchState";

export type Search = SearchState & SearchOperations;

/** A search that lives as long as its screen. The operations keep their identity. */
export function useSearch(repository: SearchSource, debounceMs = SEARCH_DEBOUNCE_MS): Search {
  const search = useMemo(() => createSearch(repository, debounceMs), [repository, debounceMs]);
  useEffect(() => search.stop, [search]);
  return { ...useStore(search.state), ...search.operations };
}
