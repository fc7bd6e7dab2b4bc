/** A change that is durable. It names what changed; listeners read the new state from the repositories. */
export type DomainEvent = ConversationChange | TagListChange;

/** A tag was made or deleted. The list of tags belongs to no conversation. */
interface TagListChange {
  type: "tags.changed";
  conversationId: null;
}

type ConversationChange = { conversationId: string } & (
  | {
      type:
        | "conversation.created"
        | "conversation.updated"
        | "conversation.deleted"
        | "conversation.restored"
        | "conversation.purged"
        | "draft.updated";
    }
  | { type: "message.created" | "message.updated" | "message.deleted" | "message.marked"; messageId: string }
  | { type: "message.moved"; messageId: string; fromConversationId: string; toConversationId: string }
  | {
      type: "merge.created" | "merge.removed" | "merge.deactivated";
      mergeId: string;
      destinationMessageId: string;
    }
  | {
      type: "relation.removed";
      messageId: string;
      targetMessageId: string;
      relationType: "reply" | "continuation";
    }
);

/** The conversations whose content or looks the event changed. */
export function conversationsOf(event: DomainEvent): readonly string[] {
  if (event.type === "message.moved") return [event.fromConversationId, event.toConversationId];
  return event.conversationId === null ? [] : [event.conversationId];
}

export type DomainEventType = DomainEvent["type"];
export type DomainEventListener = (event: DomainEvent) => void;

export interface DomainEventBus {
  /** Adds the listener, once however often it is given. Returns a function that removes it. */
  subscribe(listener: DomainEventListener): () => void;
  /** Calls the listeners in the order of their subscription. Never throws because of one of them. */
  emit(event: DomainEvent): void;
}

export function createDomainEventBus(
  onListenerError?: (type: DomainEventType, error: unknown) => void,
): DomainEventBus {
  const listeners = new Set<DomainEventListener>();
  return {
    subscribe(listener) {
      listeners.add(listener);
      return () => void listeners.delete(listener);
    },
    emit(event) {
      for (const listener of [...listeners]) {
        if (!listeners.has(listener)) continue;
        try {
          listener(event);
        } catch (error) {
          onListenerError?.(event.type, error);
        }
      }
    },
  };
}
