import type { DomainEvent, DomainEventBus } from "@/domain";
import { createReadCache } from "@/lib/readCache";
import type { MentionView } from "@/repositories/client";

/** What the mentions need of the database. */
export interface MentionSource {
  plan: { mentionsOf(messageId: string): Promise<MentionView[]> };
  events: Pick<DomainEventBus, "subscribe">;
}

/** Whether the change may have altered what some mention leads to or reads. */
export function changesMentions({ type }: DomainEvent): boolean {
  return (
    type === "message.updated" ||
    type === "message.deleted" ||
    type === "message.moved" ||
    type === "conversation.purged"
  );
}

const cache = createReadCache<readonly MentionView[], DomainEvent>({
  outdatedBy: (event) => (changesMentions(event) ? "all" : []),
  maxEntries: 400,
});

// With the length, because a text may be drawn before the event of its change arrives.
const keyOf = (messageId: string, textLength: number) => `${messageId}:${textLength}`;

/** Only a text with an at sign is worth a query. */
export const mayHoldMentions = (text: string) => text.includes("@");

/** The cached mentions, unless they are older than five minutes. */
export const peekMentions = (messageId: string, textLength: number, now?: number) =>
  cache.peek(keyOf(messageId, textLength), now);

export function rememberMentions(messageId: string, textLength: number, views: readonly MentionView[]): void {
  cache.store(keyOf(messageId, textLength), views);
}

/** Reads a message's mentions into the cache. */
export const loadMentions = ({ events, plan }: MentionSource, messageId: string, textLength: number) =>
  cache.reload(events, () => plan.mentionsOf(messageId), keyOf(messageId, textLength));

/** Fills the cache one message at a time, so that these rows show their mentions in their first frame. */
export async function warmMentions(
  db: MentionSource,
  items: readonly { message: { id: string; text: string | null } }[],
): Promise<void> {
  for (const { message } of items) {
    const { id, text } = message;
    if (!text || !mayHoldMentions(text) || peekMentions(id, text.length)) continue;
    // A row whose mentions can't be read now reads them again when it is drawn.
    await loadMentions(db, id, text.length).catch(() => {});
  }
}
