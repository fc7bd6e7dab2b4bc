import type { Timers } from "@/platform/timers";

/** For whoever types without a pause. */
const LONGEST_DEBOUNCE_MS = 1_500;
const FIRST_RETRY_MS = 1_000;
const LONGEST_RETRY_MS = 30_000;

/** A timer that runs at most once at a time. */
export function createTimerSlot(timers: Timers, task: () => void) {
  let cancelRunning: (() => void) | null = null;
  return {
    /** Says whether it started; a running timer is left alone. */
    start(delayMs: number): boolean {
      if (cancelRunning) return false;
      cancelRunning = timers.after(delayMs, () => {
        cancelRunning = null;
        task();
      });
      return true;
    },
    cancel(): void {
      cancelRunning?.();
      cancelRunning = null;
    },
  };
}

/** When a session writes, and the chain on which its asynchronous steps run one after the other. */
export interface WriteSchedule {
  /** Runs the step after all earlier ones. Its failure reaches its caller, not the steps behind it. */
  enqueue<Result>(step: () => Promise<Result>): Promise<Result>;
  writeNow(): Promise<void>;
  /** Writes once changes have paused, or have gone on for long. */
  debounce(): void;
  cancelDebounce(): void;
  /** Writes again after a delay that doubles each time. */
  retry(): void;
  resetRetry(): void;
  cancelTimers(): void;
}

export function createWriteSchedule(
  timers: Timers,
  debounceMs: number,
  writePass: () => Promise<void>,
): WriteSchedule {
  let chain: Promise<unknown> = Promise.resolve();
  let retryMs = FIRST_RETRY_MS;
  const enqueue = <Result>(step: () => Promise<Result>) => {
    const outcome = chain.then(step);
    chain = outcome.catch(() => {});
    return outcome;
  };
  const writeNow = () => {
    cancelDebounce();
    return enqueue(writePass);
  };
  const pauseTimer = createTimerSlot(timers, () => void writeNow());
  const limitTimer = createTimerSlot(timers, () => void writeNow());
  function cancelDebounce() {
    pauseTimer.cancel();
    limitTimer.cancel();
  }
  const retryTimer = createTimerSlot(timers, () => void enqueue(writePass));
  return {
    enqueue,
    writeNow,
    debounce() {
      pauseTimer.cancel();
      pauseTimer.start(debounceMs);
      limitTimer.start(LONGEST_DEBOUNCE_MS);
    },
    cancelDebounce,
    retry() {
      if (retryTimer.start(retryMs)) retryMs = Math.min(retryMs * 2, LONGEST_RETRY_MS);
    },
    resetRetry() {
      retryTimer.cancel();
      retryMs = FIRST_RETRY_MS;
    },
    cancelTimers() {
      cancelDebounce();
      retryTimer.cancel();
    },
  };
}
