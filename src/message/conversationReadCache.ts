import { conversationsOf, type DomainEvent } from "@/domain";
import { createReadCache, type ReadCache } from "@/lib/readCache";

export interface ConversationReadCache<Value> extends ReadCache<Value, DomainEvent> {
  /** Whether a view of the conversation that shows the value reads it again after the event. */
  concerns(conversationId: string, event: DomainEvent): boolean;
}

/** Most reads find nothing in the Recycle Bin, but a mention leads to a conversation there as well. */
const COMES_OR_GOES = new Set<DomainEvent["type"]>(["conversation.deleted", "conversation.restored"]);

/**
 * Holds one small read for each conversation, until an event that `changes` it concerns the conversation, or that
 * is deleted or restored.
 */
export function createConversationReadCache<Value>(
  changes: (event: DomainEvent) => boolean,
): ConversationReadCache<Value> {
  const outdatedBy = (event: DomainEvent) =>
    COMES_OR_GOES.has(event.type) || changes(event) ? conversationsOf(event) : [];
  return {
    ...createReadCache({ outdatedBy }),
    // A conversation that is deleted keeps its looks while its screen leaves.
    concerns: (conversationId, event) =>
      event.type !== "conversation.deleted" && outdatedBy(event).includes(conversationId),
  };
}
