import type { DraftJournal } from "@/platform/storage/draftJournal";
import type { Timers } from "@/platform/timers";
import { type JournalRecord, parseJournalRecord, toJournalRecord } from "./journalRecord";
import type { SessionState } from "./sessionState";
import { createTimerSlot } from "./writeSchedule";

/** Short of the 350 ms that a crash may cost, because a timer on a busy page runs late. */
export const JOURNAL_DELAY_MS = 250;

/**
 * Keeps a session's record in step with its state. The database gets nothing while somebody types without
 * a pause, while a write fails, or after the page is gone; the journal is written in all three cases.
 */
export interface SessionJournal {
  /** The record that an earlier page left behind. */
  readonly leftOver: JournalRecord | null;
  /** Synchronous. Removes the record when the database holds everything. */
  write(): void;
  /** Also has it outlive the browser, whatever the commands that follow do before it dies. */
  writeThrough(): void;
  /** Unlike a debounce, further changes don't put this write off. */
  writeSoon(): void;
  cancelTimer(): void;
  /** Once the conversation is erased: removes the record, and no later write brings it back. */
  end(): void;
}

export function createSessionJournal(
  state: SessionState,
  journal: DraftJournal | undefined,
  timers: Timers,
  now: () => number,
): SessionJournal {
  const { conversationId } = state;
  const leftOver = parseJournalRecord(journal?.read(conversationId) ?? null);
  const timer = createTimerSlot(timers, write);
  let ended = false;

  function write() {
    timer.cancel();
    if (!journal) return;
    // What was left over is part of the state only after hydration.
    const record =
      toJournalRecord(state, now(), leftOver) ?? (state.hydration === "hydrated" ? null : leftOver);
    if (record && !ended) journal.write(conversationId, JSON.stringify(record));
    else journal.remove(conversationId);
  }

  return {
    leftOver,
    write,
    writeThrough() {
      write();
      journal?.copyNow();
    },
    writeSoon() {
      if (journal) timer.start(JOURNAL_DELAY_MS);
    },
    cancelTimer: timer.cancel,
    end() {
      ended = true;
      write();
    },
  };
}
