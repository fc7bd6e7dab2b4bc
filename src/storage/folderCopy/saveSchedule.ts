import type { ChangeCounts } from "@/database/portable";
import { plainEqual } from "@/lib/plainEqual";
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
  /** Never rejects. */
  save(): Promise<unknown>;
  /** Whether something stands in the way of a save that may be over when the person comes back. */
  hasProblem(): boolean;
  /** Whether the folder itself makes a save due, although nothing has changed in this visit. */
  lacksLastSave(hasProblem: () => boolean, hasUnsaved: boolean): Promise<boolean>;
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
  save,
  hasProblem,
  lacksLastSave,
  flushDrafts,
  appState,
  timers,
}: ScheduleOptions): () => void {
  let cancelTimer: (() => void) | null = null;
  let cancelStart = () => {};
  let stopped = false;
  let countsAtStart: ChangeCounts | null = null;

  /** With `hasProblem`, it also looks at the folder if nothing has changed. */
  async function flush(hasProblem?: () => boolean): Promise<void> {
    cancelTimer?.();
    cancelTimer = null;
    if (!isFolderConnected()) return;
    await flushDrafts();
    const counts = await portable.changeCounts();
    const saved = folderState.savedChanges();
    const hasUnsaved = !plainEqual(counts, saved);
    // What the last visit has left may come from a browser's backup, and be older than what a cloud is about to bring. A
    // lost notebook, whose counts have begun anew, is offered its copy at once.
    const mayBeOld = saved && counts.content >= saved.content && plainEqual(counts, countsAtStart);
    const look = hasUnsaved ? mayBeOld && (() => true) : hasProblem;
    const isDue = look ? await lacksLastSave(look, hasUnsaved) : hasUnsaved;
    if (!stopped && isDue) await save();
  }

  const comeOrGo = () => flush(appState.getSnapshot() === "active" ? hasProblem : undefined);

  function flushAfter(delayMs: number): void {
    cancelTimer?.();
    cancelTimer = timers.after(delayMs, () => void flush().catch(giveUp));
  }

  function noteChange(before: ChangeCounts, now: ChangeCounts): void {
    if (stopped || !isFolderConnected()) return;
    if (now.content !== before.content) flushAfter(SAVE_DEBOUNCE_MS);
    else if (now.drafts !== before.drafts && !cancelTimer) flushAfter(DRAFT_SAVE_DELAY_MS);
  }

  async function watch(): Promise<void> {
    let seen = await portable.changeCounts();
    countsAtStart = seen;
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
