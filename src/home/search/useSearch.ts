import { useEffect, useMemo, useRef } from "react";
import type { DomainEventBus } from "@/domain";
import { useStore } from "@/lib/useStore";
import { useDomainEvents } from "@/shell/useDomainEvents";
import { concernsList } from "../list/listReloads";
import { createSearch, type SearchOperations, type SearchSource } from "./search";
import { SEARCH_DEBOUNCE_MS, type SearchState } from "./searchState";

export type Search = SearchState & SearchOperations;

/** Refreshes when the data change. A covered screen does so once, when it is seen again. */
function useRefreshOnChange(events: DomainEventBus, active: boolean, refresh: () => void): void {
  const stale = useRef(false);
  useDomainEvents(events, (event) => {
    if (!concernsList(event)) return;
    stale.current = !active;
    if (active) refresh();
  });
  useEffect(() => {
    if (!active || !stale.current) return;
    stale.current = false;
    refresh();
  }, [active, refresh]);
}

/** A search that lives as long as its screen, and whose hits follow the data. The operations keep their identity. */
export function useSearch(
  repository: SearchSource,
  events: DomainEventBus,
  active: boolean,
  debounceMs = SEARCH_DEBOUNCE_MS,
): Search {
  const search = useMemo(() => createSearch(repository, debounceMs), [repository, debounceMs]);
  useEffect(() => search.stop, [search]);
  useRefreshOnChange(events, active, search.operations.refresh);
  return { ...useStore(search.state), ...search.operations };
}
