import type { ConversationEvent } from "@/repositories/client";
import { useDatabase } from "@/shell/DatabaseProvider";
import { useLiveQuery } from "@/shell/useLiveQuery";
import {
  concernsConversationEvents,
  loadConversationEvents,
  peekConversationEvents,
} from "./conversationEvents";

/** The conversation's events, followed live; undefined while none are known. A failed read keeps those shown. */
export function useConversationEvents(conversationId: string): readonly ConversationEvent[] | undefined {
  const db = useDatabase();
  return useLiveQuery({
    key: conversationId,
    peek: () => peekConversationEvents(conversationId),
    read: () => loadConversationEvents(db.events, db.conversationEvents, conversationId),
    rereadOn: (event) => concernsConversationEvents(conversationId, event),
  }).value;
}
