import type { ComposeDraft, EditState, FocusContent } from "./content";
import { carriedContent } from "./focusCarry";
import { type FocusCarry, isDirty, type Outgoing, type SessionState, unsentCompose } from "./sessionState";
import type { SideText, WaitingText } from "./types";

const FORMAT = 1;

/** What a session knew that the database might not: enough to go on when the page has died. */
export interface JournalRecord {
  format: typeof FORMAT;
  /** Never earlier than a row that the session had seen, even if the clock was set back. */
  at: number;
  /** Only the typed part while the record is `unread`. */
  compose?: ComposeDraft;
  edit?: EditState | null;
  focusDrafts: FocusContent[];
  carry: FocusCarry | null;
  sideText?: SideText | null;
  waitingTexts?: readonly WaitingText[];
  outgoing: Outgoing | null;
  /** A write that was under way may be stamped after `at` although its text is the older one. */
  writing: string | null;
  /** Set when the page died before it had read the stored drafts, and what an earlier page had left over. */
  unread?: { leftOver: JournalRecord | null };
}

/** Null when the database holds everything. */
export function toJournalRecord(
  state: SessionState,
  now: number,
  leftOver: JournalRecord | null,
): JournalRecord | null {
  const { edit, carry, sideText, waitingTexts, outgoing, writing } = state;
  const hasSideTexts = sideText !== null || waitingTexts.length > 0;
  if (!carry && !hasSideTexts && !outgoing && writing === null && !isDirty(state)) return null;
  const hydrated = state.hydration === "hydrated";
  return {
    format: FORMAT,
    at: Math.max(now, state.newestRowAt),
    compose: unsentCompose(state),
    edit: hydrated || edit ? edit : undefined,
    focusDrafts: [...state.pendingFocusWrites.values()],
    carry: carry && { ...carry, offScreen: carriedContent(state) },
    sideText,
    waitingTexts,
    outgoing,
    writing,
    ...(!hydrated && { unread: { leftOver } }),
  };
}

/** Null for anything that this build didn't write. */
export function parseJournalRecord(json: string | null): JournalRecord | null {
  try {
    const record: JournalRecord | null = JSON.parse(json ?? "null");
    return record?.format === FORMAT && Array.isArray(record.focusDrafts) ? record : null;
  } catch {
    return null;
  }
}
