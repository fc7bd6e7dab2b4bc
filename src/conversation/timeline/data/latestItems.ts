import type { DomainEvent, DomainEventBus } from "@/domain";
import type { TimelineItem, TimelineProjectionRepository } from "@/repositories/client";

export const TIMELINE_PAGE_SIZE = 50;

const LIFETIME_MS = 300_000;
const MAX_CONVERSATIONS = 64;

type Reader = Pick<TimelineProjectionRepository, "getLatestItems">;

// In the order of first storing, so that the first entry is the one to evict.
const entries = new Map<string, { items: TimelineItem[]; limit: number; at: number }>();
const inFlight = new Map<string, { limit: number; read: Promise<TimelineItem[]> }>();
const heardBuses = new WeakSet<DomainEventBus>();

/** The list itself where nothing needs trimming: the timeline recognises its first frame by that. */
function newest(items: TimelineItem[], limit: number): TimelineItem[] {
  return items.length <= limit ? items : items.slice(items.length - limit);
}

function invalidate(event: DomainEvent): void {
  if (event.type === "draft.updated") return;
  const ids =
    event.type === "message.moved"
      ? [event.fromConversationId, event.toConversationId]
      : [event.conversationId];
  for (const id of ids) {
    entries.delete(id);
    inFlight.delete(id);
  }
}

function store(conversationId: string, items: TimelineItem[], limit: number): void {
  entries.set(conversationId, { items, limit, at: Date.now() });
  for (const oldest of entries.keys()) {
    if (entries.size <= MAX_CONVERSATIONS) break;
    entries.delete(oldest);
  }
}

function startRead(repository: Reader, conversationId: string, limit: number): Promise<TimelineItem[]> {
  // A read that an event or a larger read has overtaken still answers its callers, but isn't kept.
  const finish = () => inFlight.get(conversationId)?.read === read && inFlight.delete(conversationId);
  const read: Promise<TimelineItem[]> = repository
    .getLatestItems(conversationId, limit)
    .then((items) => {
      if (finish()) store(conversationId, items, limit);
      return items;
    })
    .finally(finish);
  inFlight.set(conversationId, { limit, read });
  return read;
}

/** The newest items, if they are held and at most five minutes old. */
export function peekLatestItems(
  conversationId: string,
  limit: number,
  now = Date.now(),
): TimelineItem[] | undefined {
  const entry = entries.get(conversationId);
  if (!entry || now - entry.at > LIFETIME_MS) {
    entries.delete(conversationId);
    return undefined;
  }
  const mayHaveMore = entry.limit < limit && entry.items.length >= entry.limit;
  return mayHaveMore ? undefined : newest(entry.items, limit);
}

/** The newest items, oldest first. With a bus they are shared and kept until an event names the conversation. */
export async function loadLatestItems(
  events: DomainEventBus | undefined,
  repository: Reader,
  conversationId: string,
  limit: number,
): Promise<TimelineItem[]> {
  if (!events) return repository.getLatestItems(conversationId, limit);
  if (!heardBuses.has(events)) {
    heardBuses.add(events);
    events.subscribe(invalidate);
  }
  const held = peekLatestItems(conversationId, limit);
  if (held) return held;
  const running = inFlight.get(conversationId);
  if (running && running.limit >= limit) return newest(await running.read, limit);
  return startRead(repository, conversationId, limit);
}

export function prefetchLatestItems(
  events: DomainEventBus | undefined,
  repository: Reader | undefined,
  conversationId: string,
  limit: number,
): void {
  if (events && repository) loadLatestItems(events, repository, conversationId, limit).catch(() => {});
}
