import type { ConversationEvent, MessageCursor } from "@/repositories/client";
import { inTimelineOrder } from "../data/timelineRow";

export interface EventPlacement {
  /** By row id, the events that stand just before that row. */
  before: ReadonlyMap<string, readonly ConversationEvent[]>;
  trailing: readonly ConversationEvent[];
  /** The conversation has no rows at all, and `trailing` holds all its events. */
  empty: boolean;
}

const NOTHING: EventPlacement = { before: new Map(), trailing: [], empty: false };

/** Where each event stands among the loaded rows. Those that belong among rows not loaded are left out. */
export function placeSystemEvents(
  rows: readonly MessageCursor[],
  events: readonly ConversationEvent[] | undefined,
  { hasOlder, hasNewer }: { hasOlder: boolean; hasNewer: boolean },
): EventPlacement {
  if (!events?.length) return NOTHING;
  const sorted = events.toSorted(inTimelineOrder);
  const [first] = rows;
  if (!first) return hasOlder || hasNewer ? NOTHING : { ...NOTHING, trailing: sorted, empty: true };

  const before = new Map<string, ConversationEvent[]>();
  const trailing: ConversationEvent[] = [];
  let at = 0;
  for (const event of sorted) {
    if (hasOlder && event.createdAt < first.createdAt) continue;
    while ((rows[at]?.createdAt ?? Number.POSITIVE_INFINITY) <= event.createdAt) at += 1;
    const row = rows[at];
    if (row) before.set(row.id, [...(before.get(row.id) ?? []), event]);
    else if (!hasNewer) trailing.push(event);
  }
  return { before, trailing, empty: false };
}

/** A group goes by its first event. */
export function groupKey(events: readonly ConversationEvent[]): string {
  return events[0]?.id ?? "";
}
