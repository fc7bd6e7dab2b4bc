import { conversationsOf, type DomainEvent } from "@/domain";
import { createGeneration } from "@/lib/generation";
import { createStore } from "@/lib/store";
import { toMessageCursor } from "@/message/messageViewModel";
import {
  LOADING,
  mergeRows,
  patchRows,
  type RowUpdate,
  refreshedRows,
  sameStretch,
  type TimelineChangeKind,
  type TimelineItemsState,
  withRows,
} from "./itemsState";
import { peekLatestItems, TIMELINE_PAGE_SIZE } from "./latestItems";
import { loadStretch, newestPageState, type TimelineSource, toRows } from "./loadStretch";
import { toTimelineRow } from "./timelineRow";

const OLDER = {
  has: "hasOlder",
  loading: "loadingOlder",
  error: "olderError",
  edge: 0,
  read: "getItemsBefore",
  kind: "prepend",
} as const;
const NEWER = {
  has: "hasNewer",
  loading: "loadingNewer",
  error: "newerError",
  edge: -1,
  read: "getItemsAfter",
  kind: "newer",
} as const;

export type TimelineItems = ReturnType<typeof createTimelineItems>;

/** The loaded stretch of a conversation. No operation rejects: its outcome shows in the state. */
export function createTimelineItems(firstSource: TimelineSource) {
  let source = firstSource;
  const mayBeCached = source.events && !source.targetMessageId;
  let seeded = mayBeCached ? peekLatestItems(source.conversationId, TIMELINE_PAGE_SIZE) : undefined;
  const store = createStore(seeded ? newestPageState(seeded, source) : LOADING);
  const state = store.getSnapshot;
  const loads = createGeneration();
  /** Ends when a load replaces the rows: a page asked for before that would leave a gap among the new ones. */
  const stretches = createGeneration();
  /** What was read after events and isn't applied yet. */
  let heard = { updates: [] as RowUpdate[], rereads: false };
  /** A refresh has failed: the next change makes up for it. */
  let outdated = false;
  let reads = 0;
  let seq = 0;

  function change(next: TimelineItemsState, kind: TimelineChangeKind) {
    seq += 1;
    store.set({ ...next, change: { kind, seq } });
  }

  /** What is shown stays until the answer comes. */
  async function load(next: TimelineSource): Promise<void> {
    source = next;
    const isCurrent = loads.next();
    heard = { updates: [], rereads: false };
    outdated = false;
    const answer = await loadStretch(source).catch(() => null);
    if (!isCurrent()) return;
    const shownAlready =
      seeded && seeded === answer?.newest && !next.targetMessageId && state().status !== "loading";
    seeded = undefined;
    if (shownAlready) return;
    stretches.cancel();
    if (answer) change(answer.state, "initial");
    else store.set({ ...LOADING, status: "error" });
  }

  function retry(): Promise<void> {
    store.set(LOADING);
    return load(source);
  }

  async function loadPage(side: typeof OLDER | typeof NEWER): Promise<void> {
    const edge = state().rows.at(side.edge);
    if (!edge || !state()[side.has] || state()[side.loading]) return;
    const [sameLoad, sameRows] = [loads.current(), stretches.current()];
    store.set({ ...state(), [side.loading]: true, [side.error]: false });
    const { repository, conversationId } = source;
    const items = await repository[side.read](
      conversationId,
      toMessageCursor(edge),
      TIMELINE_PAGE_SIZE,
    ).catch(() => null);
    if (!sameLoad() || !sameRows()) return;
    const done = { ...state(), [side.loading]: false };
    if (!items) return store.set({ ...done, [side.error]: true });
    const rows = mergeRows(done.rows, toRows(items, source));
    change({ ...done, rows, [side.has]: items.length === TIMELINE_PAGE_SIZE }, side.kind);
  }

  async function refreshLoadedWindow(room = TIMELINE_PAGE_SIZE): Promise<void> {
    const before = state();
    const [first] = before.rows;
    if (before.status !== "content" || !first) return before.hasNewer ? undefined : retry();
    const isCurrent = loads.current();
    const from = { createdAt: before.hasOlder ? first.createdAt : Number.MIN_SAFE_INTEGER, id: "" };
    const limit = before.rows.length + room;
    const items = await source.repository.getItemsAfter(source.conversationId, from, limit).catch(() => null);
    if (!isCurrent()) return;
    outdated = items === null;
    if (!items) return;
    // Rows that arrived meanwhile aren't in the answer, and could not always be paged in again.
    if (!sameStretch(before, state())) return refreshLoadedWindow();
    // A deleted message can set free more replies than there was room for; the newest rows must not fall off.
    if (!before.hasNewer && items.length === limit) return refreshLoadedWindow(room * 4);
    const { rows, kind } = refreshedRows(state(), toRows(items, source));
    change(withRows(state(), rows), kind);
    await reloadIfDrained();
  }

  async function reloadIfDrained(): Promise<void> {
    if (state().status === "content" && state().rows.length === 0) await retry();
  }

  async function readAffected(messageId: string): Promise<void> {
    const isCurrent = loads.current();
    const answer = outdated ? null : await source.repository.getItemsAffectedBy(messageId).catch(() => null);
    if (!isCurrent()) return;
    if (!answer || answer.reloadWindow) {
      heard.rereads = true;
      return;
    }
    for (const { messageId: id, item } of answer.updates) {
      const isHere = item?.message.conversationId === source.conversationId;
      heard.updates.push({ id, row: isHere ? toTimelineRow(item, source.localUserId) : null });
    }
  }

  /** Events that come together, as after a move of many messages, are one change: it waits for the last read. */
  async function applyAfter(read: Promise<void>): Promise<void> {
    reads += 1;
    await read;
    reads -= 1;
    if (reads > 0) return;
    const { updates, rereads } = heard;
    heard = { updates: [], rereads: false };
    const patched = patchRows(state(), updates);
    if (patched) change(withRows(state(), patched.rows), patched.kind);
    if (rereads) return applyAfter(refreshLoadedWindow());
    await reloadIfDrained();
  }

  async function handleMessageChanged(messageId: string): Promise<void> {
    if (state().status === "loading" || state().status === "error") return retry();
    return applyAfter(readAffected(messageId));
  }

  async function handleEvent(event: DomainEvent): Promise<void> {
    if (!conversationsOf(event).includes(source.conversationId)) return;
    switch (event.type) {
      case "message.created":
      case "message.updated":
      case "message.deleted":
      case "message.moved":
        return handleMessageChanged(event.messageId);
      case "merge.created":
      case "merge.removed":
      case "merge.deactivated":
      case "relation.removed":
        heard.rereads = true;
        return applyAfter(Promise.resolve());
    }
  }

  return {
    store,
    load,
    /** Drops every answer that is still under way. */
    stop: loads.cancel,
    retry,
    loadOlder: () => loadPage(OLDER),
    loadNewer: () => loadPage(NEWER),
    handleMessageChanged,
    refreshLoadedWindow: () => refreshLoadedWindow(),
    handleEvent,
  };
}
