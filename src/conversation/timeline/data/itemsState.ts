import { plainEqual, reuseEqualById } from "@/lib/plainEqual";
import type { UnavailableTargetReason } from "@/repositories/client";
import { inTimelineOrder, type TimelineRow } from "./timelineRow";

export type TimelineChangeKind = "initial" | "prepend" | "newer" | "append" | "update" | "delete";

/** Every change of the rows is a new record with the next number. */
export interface TimelineChange {
  kind: TimelineChangeKind;
  seq: number;
}

export type TargetUnavailable =
  | { reason: UnavailableTargetReason | "unknown" }
  | { reason: "moved"; conversationId: string; messageId: string };

export interface TimelineItemsState {
  status: "loading" | "content" | "empty" | "error";
  /** The loaded stretch, oldest first. */
  rows: readonly TimelineRow[];
  change: TimelineChange;
  /** The row that stands for the target. */
  focusedMessageId: string | null;
  /** That row is the target itself, or the merge that holds it. */
  focusedIsTarget: boolean;
  targetUnavailable: TargetUnavailable | null;
  loadingOlder: boolean;
  loadingNewer: boolean;
  olderError: boolean;
  newerError: boolean;
  hasOlder: boolean;
  hasNewer: boolean;
}

export const LOADING: TimelineItemsState = {
  status: "loading",
  rows: [],
  change: { kind: "initial", seq: 0 },
  focusedMessageId: null,
  focusedIsTarget: false,
  targetUnavailable: null,
  loadingOlder: false,
  loadingNewer: false,
  olderError: false,
  newerError: false,
  hasOlder: false,
  hasNewer: false,
};

export interface ChangedRows {
  rows: readonly TimelineRow[];
  kind: TimelineChangeKind;
}

/** The state with other rows: its status follows them, and the focus stays only while its row does. */
export function withRows(state: TimelineItemsState, rows: readonly TimelineRow[]): TimelineItemsState {
  return {
    ...state,
    rows,
    status: rows.length > 0 || state.hasOlder || state.hasNewer ? "content" : "empty",
    focusedMessageId: rows.some((row) => row.id === state.focusedMessageId) ? state.focusedMessageId : null,
  };
}

/** Both lists in order, each id once; of two rows with one id the fetched one is the newer. */
export function mergeRows(present: readonly TimelineRow[], fetched: readonly TimelineRow[]): TimelineRow[] {
  const ids = new Set(fetched.map((row) => row.id));
  return [...present.filter((row) => !ids.has(row.id)), ...fetched].sort(inTimelineOrder);
}

function liesInUnloadedPage(
  row: TimelineRow,
  rows: readonly TimelineRow[],
  state: TimelineItemsState,
): boolean {
  const [first, last] = [rows[0], rows.at(-1)];
  if (!first || !last) return false;
  return (
    (state.hasOlder && inTimelineOrder(row, first) < 0) || (state.hasNewer && inTimelineOrder(row, last) > 0)
  );
}

/** Without a row it removes one. */
export interface RowUpdate {
  id: string;
  row: TimelineRow | null;
}

/** Applies the updates in their order. Null when none touches the rows. */
export function patchRows(state: TimelineItemsState, updates: readonly RowUpdate[]): ChangedRows | null {
  let { rows } = state;
  const did = new Set<"remove" | "replace" | "add" | "append">();
  for (const { id, row } of updates) {
    const at = rows.findIndex((present) => present.id === id);
    // Another time means another place: the message was moved away and back before the first event was handled.
    if (row && row.createdAt === rows[at]?.createdAt) {
      did.add("replace");
      if (!plainEqual(rows[at], row)) rows = rows.with(at, row);
      continue;
    }
    if (at >= 0) {
      did.add("remove");
      rows = rows.toSpliced(at, 1);
    }
    if (row && !liesInUnloadedPage(row, rows, state)) {
      rows = mergeRows(rows, [row]);
      did.add(rows.at(-1) === row ? "append" : "add");
    }
  }
  if (did.size === 0) return null;
  if (did.has("append")) return { rows, kind: "append" };
  return { rows, kind: did.has("remove") && !did.has("add") ? "delete" : "update" };
}

/** The loaded stretch as it was read again. Rows that are unchanged keep their identity. */
export function refreshedRows(state: TimelineItemsState, read: readonly TimelineRow[]): ChangedRows {
  const last = state.rows.at(-1);
  const kept = state.hasNewer && last ? read.filter((row) => inTimelineOrder(row, last) <= 0) : read;
  const endIsNew = !state.hasNewer && kept.length > 0 && kept.at(-1)?.id !== last?.id;
  return { rows: reuseEqualById(state.rows, kept), kind: endIsNew ? "append" : "update" };
}

export function sameStretch(a: TimelineItemsState, b: TimelineItemsState): boolean {
  return (
    a.hasOlder === b.hasOlder &&
    a.hasNewer === b.hasNewer &&
    a.rows[0]?.id === b.rows[0]?.id &&
    a.rows.at(-1)?.id === b.rows.at(-1)?.id
  );
}
