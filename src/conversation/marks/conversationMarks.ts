/*
 * Keeps the marks of conversations in one cache for the whole module, with `CHANGES` to tell which
 * domain events concern them. Loading goes through that cache, which is handed the repository's
 * read as a callback and the conversation's id as the key.
 */
import type { DomainEvent, DomainEventBus } from "@/domain";
import { createConversationReadCache } from "@/message/conversationReadCache";
import type { ConversationMarks, MessageMarkRepository } from "@/repositories/client";

/** An edit counts, because the marks carry their texts. */
const CHANGES = new Set<DomainEvent["type"]>([
  "message.marked",
  "message.updated",
  "message.deleted",
  "merge.created",
  "merge.removed",
  "message.moved",
]);

const cache = createConversationReadCache<ConversationMarks>(({ type }) => CHANGES.has(type));

export const peekConversationMarks = cache.peek;
export const concernsMarks = cache.concerns;

export function loadConversationMarks(
  events: DomainEventBus,
  repository: Pick<MessageMarkRepository, "getConversationMarks">,
  conversationId: string,
): Promise<ConversationMarks> {
  return cache.load(events, () => repository.getConversationMarks(conversationId), conversationId);
}
