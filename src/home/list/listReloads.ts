import type { DomainEvent } from "@/domain";
import { oneRunAtATime } from "@/lib/oneRunAtATime";
import { systemTimers, type Timers } from "@/platform/timers";

const COVERED_DELAY_MS = 300;

export function concernsList({ type }: DomainEvent): boolean {
  return type === "draft.updated" || /^(message|conversation|merge)\./.test(type);
}

/** Reloads at once while the home shows. While it is covered, a burst of changes costs one reload, after its end. */
export function createListReloads(readList: () => unknown, timers: Timers = systemTimers) {
  const reload = oneRunAtATime(() => readList());
  let cancelPending: (() => void) | null = null;

  function cancel(): void {
    cancelPending?.();
    cancelPending = null;
  }

  function reloadNow(): void {
    cancel();
    void reload();
  }

  return {
    onEvent(event: DomainEvent, active: boolean): void {
      if (!concernsList(event)) return;
      cancel();
      if (active) void reload();
      else cancelPending = timers.after(COVERED_DELAY_MS, reloadNow);
    },
    /** Runs the reload that waits, if one does. */
    flush(): void {
      if (cancelPending) reloadNow();
    },
    cancel,
  };
}
