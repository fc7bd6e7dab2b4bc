/*
 * Ties one relation focus, made once per mounted component, to React: an effect loads it and
 * cancels it on cleanup, domain events go to it, and its store's state is returned with the calls
 * to load more and to retry.
 */
import { useEffect, useState } from "react";
import type { DomainEventBus } from "@/domain";
import { useLatestCallback } from "@/lib/useLatestCallback";
import { useStore } from "@/lib/useStore";
import { useDomainEvents } from "@/shell/useDomainEvents";
import { createRelationFocus, type RelationFocusSource } from "./relationFocus";

/** What a reply focus shows. After the first answer it never returns to "loading". */
export function useRelationFocus({ events, ...source }: RelationFocusSource & { events: DomainEventBus }) {
  // The focus outlives the render that made it, so it gets a reader of the newest source instead
  // of that first one.
  const readSource = useLatestCallback(() => source);
  const [focus] = useState(() => createRelationFocus(readSource));
  useEffect(() => {
    void focus.load();
    return focus.cancel;
  }, [focus, source.relations, source.conversationId, source.originMessageId, source.localUserId]);
  useDomainEvents(events, focus.onEvent);
  return { state: useStore(focus.state), loadMore: focus.loadMore, retry: focus.refresh };
}
