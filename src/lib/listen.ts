import type { Store } from "./store";

/** Adds one listener for several events. Returns a function that removes it. A target that this platform lacks is ignored. */
export function listen<E extends Event = Event>(
  target: EventTarget | null | undefined,
  types: string | readonly string[],
  listener: (event: E) => void,
  options?: AddEventListenerOptions,
): () => void {
  const names = [types].flat();
  const onEvent = (event: Event) => listener(event as E);
  for (const name of names) target?.addEventListener(name, onEvent, options);
  return () => {
    for (const name of names) target?.removeEventListener(name, onEvent, options);
  };
}

/** One function that calls all the given ones. */
export function together(...stops: (() => void)[]): () => void {
  return () => {
    for (const stop of stops) stop();
  };
}

export interface Signal<T> {
  subscribe(listener: (value: T) => void): () => void;
  emit(value: T): void;
  hasListeners(): boolean;
}

/** A list of listeners. `start` runs when the first one comes, and the function that it returns when the last one has left. */
export function createSignal<T = void>(start?: () => () => void): Signal<T> {
  const subscriptions = new Set<{ listener: (value: T) => void }>();
  let stop: (() => void) | undefined;
  return {
    subscribe(listener) {
      const subscription = { listener };
      if (subscriptions.size === 0) stop = start?.();
      subscriptions.add(subscription);
      return () => {
        if (subscriptions.delete(subscription) && subscriptions.size === 0) stop?.();
      };
    },
    emit(value) {
      for (const subscription of [...subscriptions]) {
        if (subscriptions.has(subscription)) subscription.listener(value);
      }
    },
    hasListeners: () => subscriptions.size > 0,
  };
}

function sameFields(a: unknown, b: unknown): boolean {
  if (typeof a !== "object" || typeof b !== "object" || !a || !b) return Object.is(a, b);
  return JSON.stringify(a) === JSON.stringify(b);
}

/**
 * A value of the browser as a store. It is followed only while somebody listens, and read afresh otherwise.
 * A record keeps its identity as long as its fields stay the same.
 */
export function followedStore<T>(read: () => T, follow: (changed: () => void) => () => void): Store<T> {
  let held: { value: T } | null = null;
  const refresh = (): T => {
    const value = read();
    if (!held || !sameFields(held.value, value)) held = { value };
    return held.value;
  };
  const changes = createSignal(() => {
    refresh();
    return follow(() => {
      const before = held;
      refresh();
      if (held !== before) changes.emit();
    });
  });
  return {
    subscribe: changes.subscribe,
    getSnapshot: () => (held && changes.hasListeners() ? held.value : refresh()),
  };
}
