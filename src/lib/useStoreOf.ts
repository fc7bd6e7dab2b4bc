import { useLayoutEffect, useState } from "react";
import { createStore, type Store } from "./store";

/** A store of fixed identity that follows `value`. In a context it redraws only the readers whose part changed. */
export function useStoreOf<T>(value: T): Store<T> {
  const [store] = useState(() => createStore(value));
  useLayoutEffect(() => store.set(value), [store, value]);
  return store;
}
