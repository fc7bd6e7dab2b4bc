import { useLayoutEffect, useState } from "react";
import type { DomainEvent, DomainEventBus } from "@/domain";
import { together } from "@/lib/listen";
import { useLatestCallback } from "@/lib/useLatestCallback";
import { useStore } from "@/lib/useStore";
import { useOptionalDatabase } from "./DatabaseProvider";
import { createLiveQuery, type LiveQueryState } from "./liveQuery";

export interface LiveQueryOptions<Value> {
  /** Names what is read: another key starts afresh, and null reads nothing. */
  key: string | null;
  /** Answers plain data, never undefined. */
  read(): Promise<Value>;
  /** What a cache holds, for the first frame. */
  peek?(): Value | undefined;
  /** Whether the event outdates the answer. After a failed read any event has it read again. */
  rereadOn?(event: DomainEvent): boolean;
  /** The bus to listen to, for a view that is handed one instead of the provider's. */
  events?: DomainEventBus;
  /** While false nothing is read and the answer stays; it is read again on becoming true. */
  active?: boolean;
  /** The answer to the key before stays until the new one is there. */
  keepPrevious?: boolean;
}

export interface LiveQuery<Value> extends LiveQueryState<Value> {
  /** Reads again; never rejects. */
  reload(): Promise<void>;
  /** Shows a change that is known already, ahead of the next read. */
  change(update: (value: Value | undefined) => Value): void;
}

/** Reads, and reads again after each event that concerns the answer. The value keeps its identity while equal. */
export function useLiveQuery<Value>(options: LiveQueryOptions<Value>): LiveQuery<Value> {
  const { key, peek, active = true, keepPrevious = false } = options;
  const open = (previous?: Value) => {
    const cached = key === null ? undefined : peek?.();
    return { key, query: createLiveQuery(cached === undefined ? previous : cached) };
  };
  const [held, setHeld] = useState(() => open());
  const current =
    held.key === key ? held : open(keepPrevious ? held.query.state.getSnapshot().value : undefined);
  if (current !== held) setHeld(current);
  const { query } = current;

  const provided = useOptionalDatabase()?.events;
  const events = options.rereadOn ? (options.events ?? provided) : undefined;
  const read = useLatestCallback(options.read);
  const concerns = useLatestCallback((event: DomainEvent) => options.rereadOn?.(event));
  const reads = active && key !== null;
  // Before the first paint, so that the worker reads while the page draws, and no event is missed.
  useLayoutEffect(() => {
    if (!reads) return;
    const stopListening = events?.subscribe((event) => {
      // Not at once: a cache behind `read` may get the event after this listener.
      if (concerns(event) || query.state.getSnapshot().failed) void Promise.resolve().then(query.reload);
    });
    return together(query.start(read), () => stopListening?.());
  }, [reads, query, events, read, concerns]);

  const { value, failed } = useStore(query.state);
  return { value, failed, reload: query.reload, change: query.change };
}
