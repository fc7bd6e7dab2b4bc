import { createGeneration } from "@/lib/generation";
import { reuseEqualById } from "@/lib/plainEqual";
import { createStore } from "@/lib/store";
import type { ConversationListRepository, ConversationRowVM, DatabaseClient } from "@/repositories/client";

export type ListStatus = "loading" | "content" | "empty" | "error";
type Rows = readonly ConversationRowVM[];

interface ConversationListState {
  status: ListStatus;
  /** In the repository's order; none while loading and after a failure. */
  rows: Rows;
  /** A visible refresh runs over rows that are already shown. */
  refreshing: boolean;
}

const LOADING: ConversationListState = { status: "loading", rows: [], refreshing: false };
const FAILED: ConversationListState = { status: "error", rows: [], refreshing: false };

const showing = (rows: Rows): ConversationListState => ({
  status: rows.length > 0 ? "content" : "empty",
  rows,
  refreshing: false,
});

export const isLoaded = (status: ListStatus): boolean => status === "content" || status === "empty";

/** The rows of the last load, with and without the archived ones, so that a new list starts filled. */
const lastRows = new WeakMap<ConversationListRepository, Map<boolean, Rows>>();

const readsAhead = new WeakMap<ConversationListRepository, Promise<Rows | null>>();

/** Has the worker read all rows while the page builds its first screen. The first load takes them, unless something has changed since. */
export function readListAhead({
  conversationList,
  events,
}: Pick<DatabaseClient, "conversationList" | "events">): void {
  readsAhead.set(
    conversationList,
    conversationList.listConversations({ includeArchived: true }).catch(() => null),
  );
  const stop = events.subscribe(() => {
    stop();
    readsAhead.delete(conversationList);
  });
}

/** Null when the read fails. */
function readRows(repository: ConversationListRepository, includeArchived: boolean): Promise<Rows | null> {
  if (!includeArchived) return repository.listConversations().catch(() => null);
  const ahead = readsAhead.get(repository);
  readsAhead.delete(repository);
  return ahead ?? repository.listConversations({ includeArchived }).catch(() => null);
}

/** `next`, made of the previous records wherever they look the same; `previous` itself when nothing changed. */
export function reuseUnchangedRows(previous: Rows, next: Rows): Rows {
  if (previous.length === 0) return next;
  const rows = reuseEqualById(previous, next);
  const unchanged = rows.length === previous.length && rows.every((row, index) => row === previous[index]);
  return unchanged ? previous : rows;
}

export type ConversationList = ReturnType<typeof createConversationList>;

/** The home's rows. Of overlapping loads the last one started wins, and no failure takes shown rows away. */
export function createConversationList(repository: ConversationListRepository, includeArchived = false) {
  const remembered = lastRows.get(repository) ?? new Map<boolean, Rows>();
  lastRows.set(repository, remembered);
  const known = remembered.get(includeArchived);
  const state = createStore(known ? showing(known) : LOADING);
  const loads = createGeneration();

  function show(loaded: Rows): void {
    const shown = state.getSnapshot();
    const rows =
      loaded.length + shown.rows.length === 0 ? shown.rows : reuseUnchangedRows(shown.rows, loaded);
    if (rows !== shown.rows || shown.refreshing || !isLoaded(shown.status)) state.set(showing(rows));
  }

  /** Reads again without showing that it does. Never rejects. */
  async function reload(): Promise<void> {
    const isCurrent = loads.next();
    const rows = await readRows(repository, includeArchived);
    if (!isCurrent()) return;
    if (rows) remembered.set(includeArchived, rows);
    const shown = state.getSnapshot();
    if (rows || isLoaded(shown.status)) show(rows ?? shown.rows);
    else state.set(FAILED);
  }

  return {
    state,
    reload,
    /** Like `reload`, but shows that it runs. */
    refresh(): Promise<void> {
      const shown = state.getSnapshot();
      state.set(isLoaded(shown.status) ? { ...shown, refreshing: true } : LOADING);
      return reload();
    },
    /** Shows the row pinned and first until the next load brings the stored order. */
    pinOptimistically(id: string): void {
      const { rows } = state.getSnapshot();
      const row = rows.find((candidate) => candidate.id === id);
      if (row && !row.pinned)
        state.set(showing([{ ...row, pinned: true }, ...rows.filter((other) => other !== row)]));
    },
    /** Drops the answer that is on its way. */
    cancel: loads.cancel,
  };
}
