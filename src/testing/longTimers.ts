import { onTestFinished, vi } from "vitest";
import { systemTimers } from "@/platform/timers";

const LONG_MS = 1000;

/**
 * Until the test ends, no timer of a second or more runs by itself: what shows for a while, such as an undo,
 * would be gone too soon on a slow machine. `onSet` gets each of them.
 */
export function holdLongTimers(onSet: (delayMs: number, task: () => void) => void = () => {}): void {
  const { after } = systemTimers;
  const timers = vi.spyOn(systemTimers, "after").mockImplementation((delayMs, task) => {
    if (delayMs < LONG_MS) return after(delayMs, task);
    onSet(delayMs, task);
    return () => {};
  });
  onTestFinished(() => timers.mockRestore());
}
