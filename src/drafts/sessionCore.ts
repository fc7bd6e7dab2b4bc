import { createStore } from "@/lib/store";
import type { DraftJournal } from "@/platform/storage/draftJournal";
import type { Timers } from "@/platform/timers";
import { hydrate } from "./hydration";
import { takeOrphanedDrafts } from "./orphanedDrafts";
import { createSessionJournal } from "./sessionJournal";
import { createSessionState, isDirty, toSnapshot } from "./sessionState";
import type { DraftStorage } from "./storage";
import { writeDrafts } from "./writeDrafts";
import { createWriteSchedule } from "./writeSchedule";

export interface SessionOptions extends DraftStorage {
  debounceMs: number;
  timers: Timers;
  now(): number;
  journal?: DraftJournal;
}

export type SessionCore = ReturnType<typeof createSessionCore>;

/** A session's state with the machinery that publishes and stores it. Starts reading the drafts at once. */
export function createSessionCore(conversationId: string, options: SessionOptions) {
  const state = createSessionState(conversationId);
  const snapshots = createStore(toSnapshot(state));
  const journal = createSessionJournal(state, options.journal, options.timers, options.now);
  const schedule = createWriteSchedule(options.timers, options.debounceMs, writePass);

  const publish = () => snapshots.set(toSnapshot(state, snapshots.getSnapshot()));
  /**
   * To call as soon as a stored draft has been read. The field must show it before the next key press, which
   * replaces the session's text by the field's. The journal must hold it before the next command, which may
   * delete its row.
   */
  function publishRead(): void {
    if (state.outgoing || isDirty(state)) journal.writeThrough();
    publish();
  }

  async function ensureHydrated(): Promise<boolean> {
    if (state.hydration === "hydrated") return true;
    const hydrated = await hydrate(state, options, journal.leftOver);
    publishRead();
    return hydrated;
  }

  /** The journal is written before this returns, because the page may be on its way out. */
  function flush(): Promise<void> {
    journal.writeThrough();
    return schedule.writeNow();
  }

  function writeLater(): void {
    journal.writeSoon();
    schedule.debounce();
  }

  function publishAndWrite(): void {
    publish();
    void flush();
  }

  /** To call when a message may have gone. Its drafts, and what was changed in an edit of it, go to the composer. */
  function lookForOrphans(): void {
    state.mayHaveOrphans = true;
    // The row of an edit went with its message. Writing it again tells.
    if (state.savedEdit) state.savedEdit = undefined;
    void flush();
  }

  /** Says whether there was an answer. */
  async function takeOrphans(): Promise<boolean> {
    try {
      if (await takeOrphanedDrafts(state, options)) publishAndWrite();
      return true;
    } catch (error) {
      state.mayHaveOrphans = true;
      options.onError?.("hydrate", conversationId, error);
      return false;
    }
  }

  async function writePass(): Promise<void> {
    const hydrated = await ensureHydrated();
    // Moving text between drafts takes two writes, and the browser may die between them.
    journal.writeThrough();
    if (hydrated) state.persistFailed = !(await writeDrafts(state, options, publishRead, publishAndWrite));
    if (hydrated && !state.persistFailed && (await takeOrphans())) schedule.resetRetry();
    else schedule.retry();
    journal.write();
    publish();
  }

  const ready = schedule.enqueue(async () => {
    const hydrated = await ensureHydrated();
    if (!hydrated || !(await takeOrphans())) schedule.retry();
    else if (isDirty(state)) writeLater();
  });

  return {
    state,
    options,
    snapshots,
    journal,
    schedule,
    ready,
    publish,
    publishAndWrite,
    publishRead,
    ensureHydrated,
    flush,
    writeLater,
    lookForOrphans,
  };
}
