import { together } from "@/lib/listen";
import { appState } from "./appState";
import { systemTimers } from "./timers";

/** No step of reading an honest document takes this long, even on a slow phone. */
const READING_MS = 10_000;

/**
 * Calls `onMissed` unless the returned function is called in time. While the page is hidden, its workers may
 * stand still: the clock stops, and starts anew on the return.
 */
export function startDeadline(onMissed: () => void, limitMs = READING_MS, timers = systemTimers): () => void {
  let cancel = () => {};
  const restart = () => {
    cancel();
    if (appState.getSnapshot() !== "active") return;
    cancel = timers.after(limitMs, () => {
      stop();
      onMissed();
    });
  };
  const stop = together(appState.subscribe(restart), () => cancel());
  restart();
  return stop;
}
