/*
 * Reads a conversation's events through one cache for the whole module, which callers can peek
 * into, load from, and ask whether a domain event calls for a new read.
 */
import type { DomainEvent, DomainEventBus } from "@/domain";
import { createConversationReadCache } from "@/message/conversationReadCache";
import type { ConversationEvent, ConversationEventRepository } from "@/repositories/client";

/** What may have added to the conversation's events or hidden one. */
const CHANGES = new Set<DomainEvent["type"]>(["conversation.updated", "message.marked", "message.deleted"]);

/**
 * Judges by type alone; the conversation's id goes separately to `peek`, `concerns` and `load`.
 */
const cache = createConversationReadCache<ConversationEvent[]>(({ type }) => CHANGES.has(type));

export const peekConversationEvents = cache.peek;
export const concernsConversationEvents = cache.concerns;

export function loadConversationEvents(
  events: DomainEventBus,
  repository: ConversationEventRepository,
  conversationId: string,
): Promise<ConversationEvent[]> {
  return cache.load(events, () => repository.listConversationEvents(conversationId), conversationId);
}
