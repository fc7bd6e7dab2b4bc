import { useEffect, useState } from "react";
import type { DomainEventBus } from "@/domain";
import { createGeneration } from "@/lib/generation";
import { plainEqual } from "@/lib/plainEqual";
import type { ConversationEvent, ConversationEventRepository } from "@/repositories/client";
import {
  changesConversationEvents,
  loadConversationEvents,
  peekConversationEvents,
} from "./conversationEvents";

/** The conversation's events, followed live; undefined while none are known. A failed read keeps those shown. */
export function useConversationEvents(
  repository: ConversationEventRepository | undefined,
  events: DomainEventBus,
  conversationId: string,
): readonly ConversationEvent[] | undefined {
  const [list, setList] = useState(() => repository && peekConversationEvents(conversationId));
  useEffect(() => {
    if (!repository) return;
    const reads = createGeneration();
    const take = async (read: Promise<ConversationEvent[]>) => {
      const isCurrent = reads.next();
      const next = await read.catch(() => null);
      if (next && isCurrent()) setList((shown) => (plainEqual(shown, next) ? shown : next));
    };
    void take(loadConversationEvents(events, repository, conversationId));
    const unsubscribe = events.subscribe((event) => {
      if (event.conversationId !== conversationId || !changesConversationEvents(event)) return;
      void take(repository.listConversationEvents(conversationId));
    });
    return () => {
      reads.cancel();
      unsubscribe();
    };
  }, [repository, events, conversationId]);
  return list;
}
