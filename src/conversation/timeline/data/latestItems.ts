import type { DomainEventBus } from "@/domain";
import { createConversationReadCache } from "@/message/conversationReadCache";
import type { TimelineItem, TimelineProjectionRepository } from "@/repositories/client";

export const TIMELINE_PAGE_SIZE = 50;

type Reader = Pick<TimelineProjectionRepository, "getLatestItems">;

const cache = createConversationReadCache<{ items: TimelineItem[]; limit: number }>(
  ({ type }) => type !== "draft.updated",
);

/** The list itself where nothing needs trimming: the timeline recognises its first frame by that. */
function newest(items: TimelineItem[], limit: number): TimelineItem[] {
  return items.length <= limit ? items : items.slice(items.length - limit);
}

/** The newest items, if they are held and at most five minutes old. */
export function peekLatestItems(
  conversationId: string,
  limit: number,
  now?: number,
): TimelineItem[] | undefined {
  const held = cache.peek(conversationId, now);
  if (!held) return undefined;
  const mayHaveMore = held.limit < limit && held.items.length >= held.limit;
  return mayHaveMore ? undefined : newest(held.items, limit);
}

/** The newest items, oldest first. With a bus they are shared and kept until an event names the conversation. */
export async function loadLatestItems(
  events: DomainEventBus | undefined,
  repository: Reader,
  conversationId: string,
  limit: number,
): Promise<TimelineItem[]> {
  if (!events) return repository.getLatestItems(conversationId, limit);
  const held = peekLatestItems(conversationId, limit);
  if (held) return held;
  const read = async () => ({ items: await repository.getLatestItems(conversationId, limit), limit });
  return newest((await cache.reload(events, read, conversationId, limit)).items, limit);
}

export function prefetchLatestItems(
  events: DomainEventBus | undefined,
  repository: Reader | undefined,
  conversationId: string,
  limit: number,
): void {
  if (events && repository) loadLatestItems(events, repository, conversationId, limit).catch(() => {});
}
