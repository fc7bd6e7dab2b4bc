import { useSyncExternalStore } from "react";
import type { Store } from "./store";

/**
 * The store's value, followed live. With `select` the caller is redrawn only when the selected value
 * changes, so it must give a primitive or something that the snapshot holds, never a new object.
 */
export function useStore<T>(store: Store<T>): T;
export function useStore<T, Selected>(store: Store<T>, select: (value: T) => Selected): Selected;
export function useStore<T>(store: Store<T>, select?: (value: T) => unknown): unknown {
  const read = select ? () => select(store.getSnapshot()) : store.getSnapshot;
  return useSyncExternalStore(store.subscribe, read, read);
}
