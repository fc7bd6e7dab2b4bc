/*
 * Mounts a component that does nothing but call the hook, then changes its handler, changes its
 * bus and unmounts it, with events sent in between. What lands in `received` tells which handler
 * and which bus were live.
 */
import { expect, test, vi } from "vitest";
import { render } from "vitest-browser-react";
import {
  createDomainEventBus,
  type DomainEvent,
  type DomainEventBus,
  type DomainEventListener,
} from "@/domain";
import { useDomainEvents } from "./useDomainEvents";

function Listener({ bus, onEvent }: { bus: DomainEventBus; onEvent: DomainEventListener }) {
  useDomainEvents(bus, onEvent);
  return null;
}

test("keeps one subscription, calls the newest handler, follows the bus and ends with its caller", async () => {
  const [first, second] = [createDomainEventBus(), createDomainEventBus()];
  // The spy still calls through, so events arrive as usual while the subscriptions are counted.
  const subscribe = vi.spyOn(first, "subscribe");
  const received: string[] = [];
  const emit = (bus: DomainEventBus, conversationId: string) =>
    bus.emit({ type: "draft.updated", conversationId });
  const receiveAs = (name: string) => (event: DomainEvent) =>
    received.push(`${name} ${event.conversationId}`);

  const screen = await render(<Listener bus={first} onEvent={receiveAs("old")} />);
  await screen.rerender(<Listener bus={first} onEvent={receiveAs("new")} />);
  emit(first, "a");
  await screen.rerender(<Listener bus={second} onEvent={receiveAs("new")} />);
  // Neither "b", on the bus left behind, nor "d", after unmounting, may be received.
  emit(first, "b");
  emit(second, "c");
  await screen.unmount();
  emit(second, "d");

  expect(received).toEqual(["new a", "new c"]);
  expect(subscribe).toHaveBeenCalledOnce();
});
