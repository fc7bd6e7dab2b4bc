/*
 * Queues timer tasks and runs those that fall due while `wait` moves the shared clock forward.
 */
import { giveWay, type Timers } from "@/platform/timers";
import { createHeldClock } from "./database";

/** Timers that run when the test moves the clock. */
export function createHeldTimers(clock = createHeldClock()) {
  const waiting = new Set<{ at: number; task(): void }>();
  const timers: Timers = {
    after(delayMs, task) {
      const timer = { at: clock.now() + delayMs, task };
      waiting.add(timer);
      return () => void waiting.delete(timer);
    },
  };
  async function wait(ms = 0) {
    const end = clock.now() + ms;
    for (;;) {
      await giveWay();
      // Looked up afresh each round, since a task may add or cancel timers. The sort is stable:
      // equal times run in the order they were set.
      const next = [...waiting].sort((a, b) => a.at - b.at)[0];
      if (!next || next.at > end) return clock.set(end);
      waiting.delete(next);
      clock.set(next.at);
      next.task();
    }
  }
  return { timers, wait };
}
