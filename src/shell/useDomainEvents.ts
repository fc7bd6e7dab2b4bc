import { useLayoutEffect } from "react";
import type { DomainEventBus, DomainEventListener } from "@/domain";
import { useLatestCallback } from "@/lib/useLatestCallback";

/** Hands every event of the bus to the handler of the latest render, over one subscription while mounted. */
export function useDomainEvents(bus: DomainEventBus, handler: DomainEventListener): void {
  const listener = useLatestCallback(handler);
  // With the commit itself: an event from the worker could arrive before a passive effect has run.
  useLayoutEffect(() => bus.subscribe(listener), [bus, listener]);
}
