/*
 * Checks the wording of event labels against the English table, and the places that events take
 * among loaded rows, both as pure functions without rendering.
 */
import { expect, it } from "vitest";
import type { ConversationEvent } from "@/repositories/client";
import { en } from "@/strings/tables/en";
import { systemEventLabel } from "./eventLabel";
import { placeSystemEvents } from "./placement";

const pinned = (excerpt: string | null) => ({ kind: "message_pinned" as const, title: null, excerpt });
const renamed = (title: string | null) => ({ kind: "conversation_renamed" as const, title, excerpt: null });

// The emoji case holds 36 code points but 72 UTF-16 units and stays whole. In the next, the only
// blank is at 2, before 18, so the cut falls at 36. In the bread case the blank at 29 is taken and
// the comma before it dropped. Titles are not cut.
it.each([
  [pinned(" \n "), "Message pinned"],
  [pinned("🌿".repeat(36)), `Message pinned: “${"🌿".repeat(36)}”`],
  [pinned(`so ${"a".repeat(34)}`), `Message pinned: “so ${"a".repeat(33)}…”`],
  [
    pinned("Buy bread,\n olives and coffee, afterwards the tram"),
    "Message pinned: “Buy bread, olives and coffee…”",
  ],
  [renamed("x".repeat(50)), `Conversation renamed to “${"x".repeat(50)}”`],
  [renamed(null), "Conversation title removed"],
])("words %j", (event, label) => {
  expect(systemEventLabel(en, event)).toBe(label);
});

const ROWS = [10, 20, 30].map((createdAt) => ({ id: `row${createdAt}`, createdAt }));
/**
 * Out of order on purpose of the sort, and with one event at exactly the time of the first row.
 */
const EVENTS = [35, 5, 15, 10].map((createdAt) => ({ id: `${createdAt}`, createdAt }) as ConversationEvent);

// The event at 10 ties with row10 and goes after it, so before row20. With more rows on both
// sides, 5 and 35 belong among rows not loaded and are left out.
it.each([
  ["all rows", ROWS, false, { row10: "5", row20: "10 15", trailing: "35", empty: false }],
  ["a stretch in the middle", ROWS, true, { row20: "10 15", trailing: "", empty: false }],
  ["no rows", [], false, { trailing: "5 10 15 35", empty: true }],
  ["no rows loaded", [], true, { trailing: "", empty: false }],
])("places events among %s", (_, rows, more, expected) => {
  const { before, trailing, empty } = placeSystemEvents(rows, EVENTS, { hasOlder: more, hasNewer: more });
  const groups = [...before, ["trailing", trailing] as const];
  const named = groups.map(([place, events]) => [place, events.map(({ id }) => id).join(" ")]);
  expect({ ...Object.fromEntries(named), empty }).toEqual(expected);
});
