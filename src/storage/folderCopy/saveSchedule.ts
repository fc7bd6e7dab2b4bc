import type { ChangeCounts } from "@/database/portable";
import { plainEqual } from "@/lib/plainEqual";
import type { Store } from "@/lib/store";
import type { Timers } from "@/platform/timers";
import type { DatabaseClient } from "@/repositories/client";
import { folderState, isFolderConnected } from "./folderState";

export const SAVE_DEBOUNCE_MS = 5000;
/** Whoever types changes a draft every few seconds. */
export const DRAFT_SAVE_DELAY_MS = 60_000;

interface ScheduleOptions {
  portable: Pick<DatabaseClient["portable"], "changeCounts" | "nextChange">;
  /** Never rejects. */
  save(): Promise<unknown>;
  /** Settles once unsent text is in the database. */
  flushDrafts(): Promise<void>;
  appState: Pick<Store<unknown>, "subscribe">;
  timers: Timers;
}

/** The data worker has stopped, and this page with it. */
const giveUp = () => {};

/** Saves a few seconds after the changes stop, and at once when the app is left or comes back. Returns a function that ends it. */
export function startSaveSchedule({
  portable,
  save,
  flushDrafts,
  appState,
  timers,
}: ScheduleOptions): () => void {
  let cancelTimer: (() => void) | null = null;
  let stopped = false;

  async function flush(evenUnchanged = false): Promise<void> {
    cancelTimer?.();
    cancelTimer = null;
    if (!isFolderConnected()) return;
    await flushDrafts();
    const unchanged = plainEqual(await portable.changeCounts(), folderState.savedChanges());
    if (!stopped && (evenUnchanged || !unchanged)) await save();
  }

  function flushAfter(delayMs: number, evenUnchanged = false): void {
    cancelTimer?.();
    cancelTimer = timers.after(delayMs, () => void flush(evenUnchanged).catch(giveUp));
  }

  function noteChange(before: ChangeCounts | null, now: ChangeCounts): void {
    if (stopped || !isFolderConnected()) return;
    if (now.content !== before?.content) flushAfter(SAVE_DEBOUNCE_MS);
    else if (now.drafts !== before.drafts && !cancelTimer) flushAfter(DRAFT_SAVE_DELAY_MS);
  }

  async function watch(): Promise<void> {
    let seen = await portable.changeCounts();
    // What the last start left unsaved; and files that could not be copied get another try.
    if (!stopped && folderState.lastError() !== null) flushAfter(SAVE_DEBOUNCE_MS, true);
    else noteChange(folderState.savedChanges(), seen);
    while (!stopped) {
      const now = await portable.nextChange(seen);
      noteChange(seen, now);
      seen = now;
    }
  }

  watch().catch(giveUp);
  const stopListening = appState.subscribe(() => void flush().catch(giveUp));
  return () => {
    stopped = true;
    stopListening();
    cancelTimer?.();
  };
}
