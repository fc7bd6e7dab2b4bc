import type { DomainEventBus, DomainEventType } from "@/domain";
import { createSignal } from "@/lib/listen";
import type { MentionView } from "@/repositories/client";

const LIFETIME_MS = 300_000;
const MAX_ENTRIES = 400;

/** Each of these may change what a mention leads to or reads. */
const CLEARING_EVENTS = new Set<DomainEventType>([
  "message.updated",
  "message.deleted",
  "message.moved",
  "conversation.updated",
  "conversation.deleted",
]);

/** What the mentions need of the database. */
export interface MentionSource {
  plan: { mentionsOf(messageId: string): Promise<MentionView[]> };
  events: Pick<DomainEventBus, "subscribe">;
}

const entries = new Map<string, { views: readonly MentionView[]; storedAt: number }>();
const followedBuses = new WeakSet<object>();
const refreshes = createSignal<string>();

export const mentionsKey = (messageId: string, textLength: number) => `${messageId}:${textLength}`;

/** Only a text with an at sign is worth a query. */
export const mayHoldMentions = (text: string) => text.includes("@");

/** The cached mentions, unless they are older than five minutes. */
export function peekMentions(messageId: string, textLength: number, now = Date.now()) {
  const key = mentionsKey(messageId, textLength);
  const entry = entries.get(key);
  if (entry && now - entry.storedAt <= LIFETIME_MS) return entry.views;
  entries.delete(key);
  return undefined;
}

export function rememberMentions(messageId: string, textLength: number, views: readonly MentionView[]): void {
  entries.set(mentionsKey(messageId, textLength), { views, storedAt: Date.now() });
  for (const oldest of entries.keys()) {
    if (entries.size <= MAX_ENTRIES) break;
    entries.delete(oldest);
  }
}

function clearOnChanges({ events }: MentionSource): void {
  if (followedBuses.has(events)) return;
  followedBuses.add(events);
  events.subscribe(({ type }) => {
    if (CLEARING_EVENTS.has(type)) entries.clear();
  });
}

/** Reads a message's mentions into the cache; null when the read fails. */
export async function loadMentions(db: MentionSource, messageId: string, textLength: number) {
  clearOnChanges(db);
  const views = await db.plan.mentionsOf(messageId).catch(() => null);
  if (views) rememberMentions(messageId, textLength, views);
  return views;
}

/** Fills the cache one message at a time, so that these rows show their mentions in their first frame. */
export async function warmMentions(
  db: MentionSource,
  items: readonly { message: { id: string; text: string | null } }[],
): Promise<void> {
  clearOnChanges(db);
  for (const { message } of items) {
    const { id, text } = message;
    if (text && mayHoldMentions(text) && !peekMentions(id, text.length))
      await loadMentions(db, id, text.length);
  }
}

/** To call after a message's mentions were saved: no event tells of that, and its row is already drawn. */
export function refreshMentions(messageId: string): void {
  for (const key of entries.keys()) {
    if (key.startsWith(`${messageId}:`)) entries.delete(key);
  }
  refreshes.emit(messageId);
}

/** Hears `refreshMentions` until the returned function is called. */
export const onMentionsRefresh = refreshes.subscribe;
