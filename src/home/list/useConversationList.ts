import { useLayoutEffect, useState } from "react";
import type { DomainEventBus } from "@/domain";
import { useStore } from "@/lib/useStore";
import type { ConversationListRepository } from "@/repositories/client";
import { useDomainEvents } from "@/shell/useDomainEvents";
import { createConversationList } from "./conversationList";
import { createListReloads } from "./listReloads";

/** The list of one repository, loaded at once and kept for the caller's life. Its operations keep their identity. */
export function useConversationList(repository: ConversationListRepository, includeArchived = false) {
  const [list] = useState(() => createConversationList(repository, includeArchived));
  // Before the first paint, so that the worker reads while the page draws.
  useLayoutEffect(() => {
    void list.reload();
    return list.cancel;
  }, [list]);
  const { reload, refresh, pinOptimistically } = list;
  return { ...useStore(list.state), reload, refresh, pinOptimistically };
}

/** Keeps the list in step with the events of the bus. */
export function useListReloads(events: DomainEventBus, reload: () => unknown, active: boolean): void {
  const [reloads] = useState(() => createListReloads(reload));
  useDomainEvents(events, (event) => reloads.onEvent(event, active));
  useLayoutEffect(() => {
    if (active) reloads.flush();
  }, [reloads, active]);
  useLayoutEffect(() => reloads.cancel, [reloads]);
}
