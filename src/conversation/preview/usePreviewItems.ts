import type { TimelineItem } from "@/repositories/client";
import { useDatabase } from "@/shell/DatabaseProvider";
import { useLiveQuery } from "@/shell/useLiveQuery";
import {
  loadLatestItems,
  peekLatestItems,
  prefetchLatestItems,
  TIMELINE_PAGE_SIZE,
} from "../timeline/data/latestItems";

export const HOME_PREVIEW_ITEM_LIMIT = 8;

const NO_ITEMS: readonly TimelineItem[] = [];

export interface PreviewItems {
  /** Oldest first; null while they load. */
  items: readonly TimelineItem[] | null;
  failed: boolean;
}

/** The end of a conversation, from the cache at once. It also reads the page that the conversation would open with. */
export function usePreviewItems(conversationId: string, active = true): PreviewItems {
  const { events, timeline } = useDatabase();
  const { value, failed } = useLiveQuery({
    key: conversationId,
    active,
    peek: () => peekLatestItems(conversationId, HOME_PREVIEW_ITEM_LIMIT),
    async read() {
      const items = await loadLatestItems(events, timeline, conversationId, HOME_PREVIEW_ITEM_LIMIT);
      prefetchLatestItems(events, timeline, conversationId, TIMELINE_PAGE_SIZE);
      return items;
    },
    // The cache answers unless the event has outdated this conversation.
    rereadOn: ({ type }) => type !== "draft.updated",
  });
  return { items: failed ? NO_ITEMS : (value ?? null), failed };
}
