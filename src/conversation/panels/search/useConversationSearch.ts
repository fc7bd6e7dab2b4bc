/*
 * Ties one search object per repository and conversation to React, reads its state through the
 * store, and refreshes it when a domain event concerns this conversation.
 */
import { useEffect, useMemo } from "react";
import { conversationsOf } from "@/domain";
import { useStore } from "@/lib/useStore";
import { useDatabase } from "@/shell/DatabaseProvider";
import { useDomainEvents } from "@/shell/useDomainEvents";
import { createConversationSearch } from "./conversationSearch";

/** A search that starts empty and lives as long as its panel. */
export function useConversationSearch(conversationId: string) {
  const { search: repository, events } = useDatabase();
  const search = useMemo(
    () => createConversationSearch(repository, conversationId),
    [repository, conversationId],
  );
  // Runs on unmount and before another search takes over, so no waiting timer starts a search that
  // nobody shows.
  useEffect(() => search.stop, [search]);
  useDomainEvents(events, (event) => {
    if (conversationsOf(event).includes(conversationId)) search.refresh();
  });
  const { setQuery, setFilter, loadMore } = search;
  return { ...useStore(search.state), setQuery, setFilter, loadMore };
}
