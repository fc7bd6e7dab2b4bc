import { useEffect, useState } from "react";
import { useStore } from "@/lib/useStore";
import type { TimelineItemsState } from "./itemsState";
import type { TimelineSource } from "./loadStretch";
import { createTimelineItems, type TimelineItems } from "./timelineItems";

/** Loads on mount and whenever the source or the request changes; a cached newest page is there in the first render. */
export function useTimelineItems(
  source: TimelineSource,
  navigationRequest = 0,
): [TimelineItemsState, TimelineItems] {
  const [items] = useState(() => createTimelineItems(source));
  const { repository, conversationId, localUserId, targetMessageId, navigation, events } = source;
  useEffect(() => {
    void items.load({ repository, conversationId, localUserId, targetMessageId, navigation, events });
    return items.stop;
  }, [
    items,
    repository,
    conversationId,
    localUserId,
    targetMessageId,
    navigation,
    events,
    navigationRequest,
  ]);
  return [useStore(items.store), items];
}
