import { conversationsOf, type DomainEvent, type DomainEventBus } from "@/domain";
import { createConversationReadCache } from "@/message/conversationReadCache";
import type { ConversationEvent, ConversationEventRepository } from "@/repositories/client";

/** Whether the change may have added to the conversation's events or hidden one. */
export function changesConversationEvents({ type }: DomainEvent): boolean {
  return type === "conversation.updated" || type === "message.marked" || type === "message.deleted";
}

const cache = createConversationReadCache<ConversationEvent[]>((event) =>
  changesConversationEvents(event) || event.type === "conversation.deleted" ? conversationsOf(event) : [],
);

export const peekConversationEvents = cache.peek;

export function loadConversationEvents(
  events: DomainEventBus,
  repository: ConversationEventRepository,
  conversationId: string,
): Promise<ConversationEvent[]> {
  return cache.load(events, () => repository.listConversationEvents(conversationId), conversationId);
}
