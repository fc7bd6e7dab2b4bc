import { createSignal } from "./listen";

/** A value that changes over time, in the shape that `useSyncExternalStore` reads. */
export interface Store<T> {
  subscribe(listener: () => void): () => void;
  getSnapshot(): T;
}

export interface WritableStore<T> extends Store<T> {
  /** Calls the listeners if the value is a new one. */
  set(value: T): void;
}

export function createStore<T>(initial: T): WritableStore<T> {
  let current = initial;
  const changes = createSignal();
  return {
    subscribe: changes.subscribe,
    getSnapshot: () => current,
    set(value) {
      if (Object.is(value, current)) return;
      current = value;
      changes.emit();
    },
  };
}
