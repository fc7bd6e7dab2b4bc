import { createStore, type Store } from "@/lib/store";

/** Holds at most one overlay, compared by identity. Each that leaves is ended exactly once. */
export interface SingleSlot<T> {
  current: Store<T | null>;
  /** Makes it the current one, and only then ends the one before. */
  present(next: T): void;
  /** Ignored unless it is the current one, so that nobody closes another's overlay. */
  dismiss(leaving: T): void;
}

export function createSingleSlot<T>(end: (left: T) => void): SingleSlot<T> {
  const current = createStore<T | null>(null);
  return {
    current,
    present(next) {
      const previous = current.getSnapshot();
      current.set(next);
      if (previous !== null && previous !== next) end(previous);
    },
    dismiss(leaving) {
      if (current.getSnapshot() !== leaving) return;
      current.set(null);
      end(leaving);
    },
  };
}
