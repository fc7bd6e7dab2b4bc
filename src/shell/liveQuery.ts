import { createGeneration } from "@/lib/generation";
import { oneRunAtATime } from "@/lib/oneRunAtATime";
import { plainEqual } from "@/lib/plainEqual";
import { createStore } from "@/lib/store";

export interface LiveQueryState<Value> {
  /** Undefined until there is an answer. It stays while it is read again, and after a failure. */
  value: Value | undefined;
  /** The last read was rejected. */
  failed: boolean;
}

async function attempt<Value>(read: () => Promise<Value>): Promise<{ value: Value } | null> {
  try {
    return { value: await read() };
  } catch {
    // It was recorded where the call crossed to the worker, and the view reads `failed`.
    return null;
  }
}

/** The answer to one read. An equal answer changes nothing, and one that is outdated on arrival is dropped. */
export function createLiveQuery<Value>(initial: Value | undefined) {
  const state = createStore<LiveQueryState<Value>>({ value: initial, failed: false });
  const reads = createGeneration();
  let read: (() => Promise<Value>) | null = null;

  function show(value: Value | undefined, failed: boolean): void {
    const shown = state.getSnapshot();
    const kept = plainEqual(shown.value, value) ? shown.value : value;
    if (kept !== shown.value || failed !== shown.failed) state.set({ value: kept, failed });
  }

  const reload = oneRunAtATime(async (isOutdated) => {
    if (!read) return;
    const isCurrent = reads.next();
    const answer = await attempt(read);
    if (!isCurrent() || isOutdated()) return;
    show(answer ? answer.value : state.getSnapshot().value, answer === null);
  });

  return {
    state,
    reload,
    /** Reads at once. Returns a function that ends all reading and drops the answer on its way. */
    start(reader: () => Promise<Value>): () => void {
      read = reader;
      void reload();
      return () => {
        read = null;
        reads.cancel();
      };
    },
    change(update: (value: Value | undefined) => Value): void {
      show(update(state.getSnapshot().value), false);
    },
  };
}
