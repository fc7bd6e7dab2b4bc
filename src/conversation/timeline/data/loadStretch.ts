/*
 * Loads the rows a timeline opens with and turns them into its state. A target is looked for
 * first, with a window of items around it; without a target, or when no window is found, the
 * newest page is loaded instead, along with the reason a target is missing. A failed item read
 * rejects to the caller, while a failed lookup of that reason only makes it unknown.
 */
import type { DomainEventBus } from "@/domain";
import type {
  ConversationNavigationRepository,
  ItemWindow,
  TimelineItem,
  TimelineProjectionRepository,
} from "@/repositories/client";
import { LOADING, type TargetUnavailable, type TimelineItemsState, withRows } from "./itemsState";
import { loadLatestItems, TIMELINE_PAGE_SIZE } from "./latestItems";
import { type TimelineRow, toTimelineRow } from "./timelineRow";

/** How many items are loaded on each side of a target. */
const WINDOW_RADIUS = 25;

export interface TimelineSource {
  repository: TimelineProjectionRepository;
  conversationId: string;
  localUserId: string;
  /** Absent for the newest page. */
  targetMessageId?: string;
  /** Explains a target that can't be shown. */
  navigation?: ConversationNavigationRepository;
  /** With a bus the newest page goes through the cache. */
  events?: DomainEventBus;
}

export function toRows(items: readonly TimelineItem[], { localUserId }: TimelineSource): TimelineRow[] {
  return items.map((item) => toTimelineRow(item, localUserId));
}

export function newestPageState(items: readonly TimelineItem[], source: TimelineSource): TimelineItemsState {
  // A full page counts as a sign of older items. With exactly 50 messages this is one page too
  // many: the next read comes back empty and clears the flag.
  return withRows({ ...LOADING, hasOlder: items.length === TIMELINE_PAGE_SIZE }, toRows(items, source));
}

function windowState(
  { items, targetIndex, placement }: ItemWindow,
  source: TimelineSource,
): TimelineItemsState {
  // A side that is filled to the radius is taken to have more. A target at index 25 of 51 has more
  // on both sides; at index 0 of 26 it has only newer ones.
  const focus = {
    focusedMessageId: items[targetIndex]?.message.id ?? null,
    focusedIsTarget: placement.kind === "timeline" || placement.kind === "merge-source",
    hasOlder: targetIndex === WINDOW_RADIUS,
    hasNewer: items.length - 1 - targetIndex === WINDOW_RADIUS,
  };
  return withRows({ ...LOADING, ...focus }, toRows(items, source));
}

async function explainMissing(messageId: string, source: TimelineSource): Promise<TargetUnavailable> {
  const target = await source.navigation?.resolveMessageTarget(messageId).catch(() => null);
  if (target?.status === "unavailable") return { reason: target.reason };
  // A target that is said to be in this conversation, though no window was found, must not count
  // as moved: that would point back to where the reader already is.
  if (!target || target.conversationId === source.conversationId) return { reason: "unknown" };
  return { reason: "moved", conversationId: target.conversationId, messageId };
}

/** The window around the target, or else the newest page; `newest` is that page as the cache handed it out. */
export async function loadStretch(
  source: TimelineSource,
): Promise<{ state: TimelineItemsState; newest?: TimelineItem[] }> {
  const { repository, conversationId, targetMessageId, events } = source;
  let targetUnavailable: TargetUnavailable | null = null;
  if (targetMessageId) {
    const around = await repository.getItemWindow(targetMessageId, WINDOW_RADIUS, { conversationId });
    if (around) return { state: windowState(around, source) };
    targetUnavailable = await explainMissing(targetMessageId, source);
  }
  const newest = await loadLatestItems(events, repository, conversationId, TIMELINE_PAGE_SIZE);
  return { state: { ...newestPageState(newest, source), targetUnavailable }, newest };
}
