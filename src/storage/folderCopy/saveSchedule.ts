import type { ChangeCounts } from "@/database/portable";
import type { Store } from "@/lib/store";
import type { Timers } from "@/platform/timers";
import type { DatabaseClient } from "@/repositories/client";
import { folderState, isFolderConnected } from "./folderState";

export const SAVE_DEBOUNCE_MS = 5000;
/** A visit may last only seconds, and the next one may be days away. */
const START_DELAY_MS = 500;
/** Whoever types changes a draft every few seconds. */
export const DRAFT_SAVE_DELAY_MS = 60_000;

interface ScheduleOptions {
  portable: Pick<DatabaseClient["portable"], "changeCounts" | "nextChange">;
  /** With `hasProblem`, the folder itself may make a save due, although nothing has changed. */
  isDue(hasProblem?: () => boolean): Promise<boolean>;
  /** Never rejects. */
  save(): Promise<unknown>;
  /** Whether something stands in the way of a save that may be over when the person comes back. */
  hasProblem(): boolean;
  /** Settles once unsent text is in the database. */
  flushDrafts(): Promise<void>;
  appState: Store<string>;
  timers: Timers;
}

/** The data worker has stopped, and this page with it. */
const giveUp = () => {};

/**
 * Saves a few seconds after the changes stop; at once when the app is left or comes back, and what is due at a start. A
 * copy that the folder has lost is due without a change. Returns a function that ends it.
 */
export function startSaveSchedule({
  portable,
  isDue,
  save,
  hasProblem,
  flushDrafts,
  appState,
  timers,
}: ScheduleOptions): () => void {
  let cancelTimer: (() => void) | null = null;
  let cancelStart = () => {};
  let stopped = false;

  async function flush(hasProblem?: () => boolean): Promise<void> {
    cancelTimer?.();
    cancelTimer = null;
    if (!isFolderConnected()) return;
    await flushDrafts();
    if ((await isDue(hasProblem)) && !stopped) await save();
  }

  const comeOrGo = () => flush(appState.getSnapshot() === "active" ? hasProblem : undefined);

  function flushAfter(delayMs: number): void {
    cancelTimer?.();
    cancelTimer = timers.after(delayMs, () => void flush().catch(giveUp));
  }

  function noteChange(before: ChangeCounts, now: ChangeCounts): void {
    if (stopped || !isFolderConnected()) return;
    const isOnlyDrafts = now.content === before.content && now.expired === before.expired;
    if (!isOnlyDrafts) flushAfter(SAVE_DEBOUNCE_MS);
    else if (!cancelTimer) flushAfter(DRAFT_SAVE_DELAY_MS);
  }

  async function watch(): Promise<void> {
    let seen = await portable.changeCounts();
    // What the last visit left unsaved; and files that could not be copied get another try.
    const start = () => flush(() => folderState.lastError() !== null);
    if (!stopped) cancelStart = timers.after(START_DELAY_MS, () => void start().catch(giveUp));
    while (!stopped) {
      const now = await portable.nextChange(seen);
      noteChange(seen, now);
      seen = now;
    }
  }

  watch().catch(giveUp);
  const stopListening = appState.subscribe(() => void comeOrGo().catch(giveUp));
  return () => {
    stopped = true;
    stopListening();
    cancelStart();
    cancelTimer?.();
  };
}
