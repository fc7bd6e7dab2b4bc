/*
 * Pins down the event bus where listeners repeat, change during a delivery, or throw.
 */
import { expect, test, vi } from "vitest";
import { createDomainEventBus, type DomainEvent } from "./events";

const event: DomainEvent = { type: "draft.updated", conversationId: "c" };

test("a listener given twice is called once, and one unsubscribe removes it", () => {
  const bus = createDomainEventBus();
  const listener = vi.fn();
  bus.subscribe(listener);
  const unsubscribe = bus.subscribe(listener);
  bus.emit(event);
  unsubscribe();
  bus.emit(event);
  expect(listener.mock.calls).toEqual([[event]]);
});

test("during a delivery, a removed listener is skipped and a new one waits for the next event", () => {
  const bus = createDomainEventBus();
  const received: string[] = [];
  // Both stop functions are called only once emit runs, by which time stopSecond has been
  // assigned.
  const stopFirst = bus.subscribe(() => {
    received.push("first");
    stopFirst();
    stopSecond();
    bus.subscribe(() => received.push("new"));
  });
  const stopSecond = bus.subscribe(() => received.push("second"));
  bus.subscribe(() => received.push("third"));
  bus.emit(event);
  bus.emit(event);
  // The first event skips "second", which is removed before its turn, and leaves out "new", which
  // isn't in the copied list. The second event finds "third" and then "new".
  expect(received).toEqual(["first", "third", "third", "new"]);
});

test("a throwing listener is reported and stops nobody", () => {
  const onError = vi.fn();
  const later = vi.fn();
  const failure = new Error("broken");
  // The second bus has no error callback: the failure is swallowed there, and the later listener
  // still runs.
  for (const bus of [createDomainEventBus(onError), createDomainEventBus()]) {
    bus.subscribe(() => {
      throw failure;
    });
    bus.subscribe(later);
    bus.emit(event);
  }
  expect(onError.mock.calls).toEqual([["draft.updated", failure]]);
  expect(later).toHaveBeenCalledTimes(2);
});
