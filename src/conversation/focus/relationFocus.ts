import { diagnostics } from "@/diagnostics/diagnostics";
import { conversationsOf, type DomainEvent } from "@/domain";
import { createGeneration } from "@/lib/generation";
import { reuseEqualById } from "@/lib/plainEqual";
import { createStore } from "@/lib/store";
import { type MessageViewModel, toMessageCursor, toMessageViewModel } from "@/message/messageViewModel";
import { monotonicNow } from "@/platform/idle";
import type { MessageCursor, RelationRepository, ReplyFocusPage } from "@/repositories/client";

export const RELATION_FOCUS_PAGE_SIZE = 50;
const REFRESH_LIMIT = 200;

export interface RelationFocusSource {
  relations: Pick<RelationRepository, "getReplyFocus">;
  conversationId: string;
  originMessageId: string;
  localUserId: string;
  /** The reply that the view opens at. The first load reads on until it has that one. */
  soughtId?: string | null;
}

export interface ReadyRelationFocus {
  status: "ready";
  /** Null for a deleted origin, whose replies are listed all the same. */
  origin: MessageViewModel | null;
  /** Of all direct replies, loaded or not. */
  replyCount: number;
  /** Oldest first. */
  replies: readonly MessageViewModel[];
  nextCursor: MessageCursor | null;
  loadingMore: boolean;
}

/** "gone": the origin no longer exists in this conversation. */
export type RelationFocusState = ReadyRelationFocus | { status: "loading" | "error" | "gone" };

function stateOf(page: ReplyFocusPage | null, source: RelationFocusSource): RelationFocusState {
  if (page?.conversationId !== source.conversationId) return { status: "gone" };
  return {
    status: "ready",
    origin: page.origin && toMessageViewModel(page.origin, source.localUserId),
    replyCount: page.replyCount,
    replies: page.replies.map((reply) => toMessageViewModel(reply, source.localUserId)),
    nextCursor: page.nextCursor,
    loadingMore: false,
  };
}

function withNextPage(before: ReadyRelationFocus, page: ReadyRelationFocus): ReadyRelationFocus {
  const known = new Set(before.replies.map(({ id }) => id));
  return { ...page, replies: [...before.replies, ...page.replies.filter(({ id }) => !known.has(id))] };
}

/** Loads a message with its direct replies and keeps them current. Only the read started last is applied. */
export function createRelationFocus(readSource: () => RelationFocusSource) {
  const state = createStore<RelationFocusState>({ status: "loading" });
  const generation = createGeneration();
  /** Whether a refresh is under way, or was superseded and has to be made up for. */
  let refreshDue = false;

  function ready(): ReadyRelationFocus | null {
    const current = state.getSnapshot();
    return current.status === "ready" ? current : null;
  }

  /** Null when a newer read has superseded this one. */
  async function read(limit: number, after?: MessageCursor): Promise<RelationFocusState | null> {
    const isCurrent = generation.next();
    const source = readSource();
    const answer = await source.relations.getReplyFocus(source.originMessageId, { limit, after }).then(
      (page) => stateOf(page, source),
      (): RelationFocusState => ({ status: "error" }),
    );
    return isCurrent() ? answer : null;
  }

  /** Appends pages to the first until the replies suffice or end; the first alone when a page fails. */
  async function readOn(
    first: ReadyRelationFocus,
    suffices: (replies: ReadyRelationFocus["replies"]) => boolean,
  ): Promise<RelationFocusState | null> {
    let loaded = first;
    while (loaded.nextCursor && !suffices(loaded.replies)) {
      const page = await read(RELATION_FOCUS_PAGE_SIZE, loaded.nextCursor);
      if (page?.status !== "ready") return page?.status === "error" ? first : page;
      loaded = withNextPage(loaded, page);
    }
    return loaded;
  }

  /** The pages up to the one with this reply; the first alone when it can't be found. */
  async function readUpTo(replyId: string, first: ReadyRelationFocus): Promise<RelationFocusState | null> {
    const isThere = (replies: ReadyRelationFocus["replies"]) => replies.some(({ id }) => id === replyId);
    const answer = await readOn(first, isThere);
    return answer?.status === "ready" && !isThere(answer.replies) ? first : answer;
  }

  async function load(): Promise<void> {
    const startedAt = monotonicNow();
    const { soughtId } = readSource();
    const first = await read(RELATION_FOCUS_PAGE_SIZE);
    const answer = soughtId && first?.status === "ready" ? await readUpTo(soughtId, first) : first;
    if (answer) state.set(answer);
    if (answer?.status !== "ready") return;
    diagnostics.duration("reply_focus_ready_ms", monotonicNow() - startedAt, {
      replies: answer.replies.length,
    });
  }

  async function refresh(): Promise<void> {
    refreshDue = true;
    const before = ready();
    const loaded = before?.replies ?? [];
    // A page that was asked for comes along, since this read supersedes that one.
    const wanted = loaded.length + (before?.loadingMore ? RELATION_FOCUS_PAGE_SIZE : 0);
    const first = await read(Math.min(REFRESH_LIMIT, Math.max(RELATION_FOCUS_PAGE_SIZE, wanted)));
    if (first?.status !== "ready") return first ? state.set(first) : undefined;
    // A new reply stands last, and whoever has just sent it must see it.
    const hasNewReply = before !== null && first.replyCount > before.replyCount;
    const answer = await readOn(first, ({ length }) => !hasNewReply && length >= wanted);
    if (answer?.status === "ready") {
      refreshDue = false;
      state.set({ ...answer, replies: reuseEqualById(loaded, answer.replies) });
    } else if (answer) state.set(answer);
  }

  /** A new reply stands last, so only what follows the loaded ones is read. */
  async function handleCreated(): Promise<void> {
    const before = ready();
    if (!before || refreshDue) return refresh();
    const last = before.replies.at(-1);
    const page = await read(RELATION_FOCUS_PAGE_SIZE, last && toMessageCursor(last));
    // Another new message may still change what a loaded reply says about its own replies.
    if (page?.status === "ready" && page.replyCount === before.replyCount) return refresh();
    const answer = page?.status === "ready" ? await readOn(withNextPage(before, page), () => false) : page;
    if (answer) state.set(answer);
  }

  async function loadMore(): Promise<void> {
    const before = ready();
    if (!before?.nextCursor || before.loadingMore) return;
    state.set({ ...before, loadingMore: true });
    const answer = await read(RELATION_FOCUS_PAGE_SIZE, before.nextCursor);
    if (answer?.status === "ready") {
      state.set(withNextPage(before, answer));
    } else if (answer) {
      // A page that fails is simply offered again.
      state.set(answer.status === "error" ? before : answer);
    }
  }

  function concerns(event: DomainEvent): boolean {
    if (!conversationsOf(event).includes(readSource().conversationId)) return false;
    return (
      event.type === "message.created" ||
      event.type === "message.updated" ||
      event.type === "message.deleted" ||
      event.type === "message.moved" ||
      event.type === "relation.removed"
    );
  }

  return {
    state,
    load,
    refresh,
    loadMore,
    cancel: generation.cancel,
    async onEvent(event: DomainEvent) {
      if (concerns(event)) await (event.type === "message.created" ? handleCreated() : refresh());
    },
  };
}
