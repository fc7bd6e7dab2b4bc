import { systemTimers } from "./timers";

/** Milliseconds with fractions since the page started. Never goes back. */
export function monotonicNow(): number {
  return performance.now();
}

/** Runs the task before the next paint. Returns a function that cancels it. A hidden page draws no frames, and Node none at all. */
export function nextFrame(task: () => void): () => void {
  if (typeof requestAnimationFrame !== "function") return () => {};
  const handle = requestAnimationFrame(() => task());
  return () => cancelAnimationFrame(handle);
}

const IDLE_DEADLINE_MS = 500;

function whenBrowserIsIdle(task: () => void): () => void {
  // Safari has no idle callback.
  if (typeof requestIdleCallback !== "function") return systemTimers.after(IDLE_DEADLINE_MS, task);
  const handle = requestIdleCallback(task, { timeout: IDLE_DEADLINE_MS });
  return () => cancelIdleCallback(handle);
}

const interactions = new Set<object>();
const waiting = new Set<() => void>();

/** Marks a gesture, an animation or a navigation as running until the returned function is called. */
export function beginInteraction(): () => void {
  const interaction = {};
  interactions.add(interaction);
  return () => {
    if (!interactions.delete(interaction) || interactions.size > 0) return;
    const resumed = [...waiting];
    waiting.clear();
    for (const resume of resumed) resume();
  };
}

/** Runs the task once no interaction is running and the browser has time. Returns a function that cancels it. */
export function runAfterInteractions(task: () => void): () => void {
  let cancelIdle = () => {};
  const attempt = () => {
    cancelIdle = whenBrowserIsIdle(() => (interactions.size > 0 ? waiting.add(attempt) : task()));
  };
  attempt();
  return () => {
    cancelIdle();
    waiting.delete(attempt);
  };
}
