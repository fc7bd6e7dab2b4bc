import { useEffect, useMemo } from "react";
import { useStore } from "@/lib/useStore";
import { useDatabase } from "@/shell/DatabaseProvider";
import { createConversationSearch } from "./conversationSearch";

/** A search that starts empty and lives as long as its panel. */
export function useConversationSearch(conversationId: string) {
  const repository = useDatabase().search;
  const search = useMemo(
    () => createConversationSearch(repository, conversationId),
    [repository, conversationId],
  );
  useEffect(() => search.stop, [search]);
  const { setQuery, setFilter, loadMore } = search;
  return { ...useStore(search.state), setQuery, setFilter, loadMore };
}
