import { conversationsOf, type DomainEvent, type DomainEventBus } from "@/domain";
import { createConversationReadCache } from "@/message/conversationReadCache";
import type { ConversationMarks, MessageMarkRepository } from "@/repositories/client";

/** The conversations whose marks the event outdates. An edit counts, because the marks carry their texts. */
export function marksChangedIn(event: DomainEvent): readonly string[] {
  switch (event.type) {
    case "message.marked":
    case "message.updated":
    case "message.deleted":
    case "merge.created":
    case "merge.removed":
    case "message.moved":
      return conversationsOf(event);
    default:
      return [];
  }
}

const cache = createConversationReadCache<ConversationMarks>((event) =>
  event.type === "conversation.deleted" ? [event.conversationId] : marksChangedIn(event),
);

export const peekConversationMarks = cache.peek;

export function loadConversationMarks(
  events: DomainEventBus,
  repository: Pick<MessageMarkRepository, "getConversationMarks">,
  conversationId: string,
): Promise<ConversationMarks> {
  return cache.load(events, () => repository.getConversationMarks(conversationId), conversationId);
}
