/*
 * Checks which bubbles of a three-row timeline are lit and which keep a tail, and what a
 * continuation card says when its root can't be had.
 */
import { expect, it } from "vitest";
import { en } from "@/strings/tables/en";
import type { TimelineRow } from "../data/timelineRow";
import { continueCardWords } from "./rowWords";
import { timelineLight } from "./timelineLight";

/**
 * The cast lets a test give just the fields that it needs; `assets`, for one, stays undefined
 * unless it is passed in `more`.
 */
const row = (id: string, more: Partial<TimelineRow> = {}) =>
  ({
    id,
    kind: "thought",
    isOwn: true,
    replyCluster: null,
    continueCard: null,
    text: id,
    createdAt: 0,
    editedAt: null,
    ...more,
  }) as TimelineRow;

it.each([
  ["a run", {}, {}, "rest, spill, live tail"],
  ["a run with newer pages", {}, { hasNewer: true }, "rest, rest, rest tail"],
  ["a break before the last", {}, { breaksBefore: (id: string) => id === "c" }, "rest, rest tail, live tail"],
  ["another's last", { isOwn: false }, {}, "rest, spill tail, live tail"],
  ["a last with replies", { kind: "reply-cluster" }, {}, "rest, spill tail, live tail"],
  ["a card at the end", { kind: "continue-card" }, {}, "rest, spill tail, rest tail"],
] as const)("lights %s", (_, last, context, expected) => {
  // Of the rows, only the last one varies. In "a run", `b` is second to last and joined to `c`, so
  // it gets the spill, and it has no tail because `c` continues its run. With `isOwn` false on
  // `c`, `b` still gets the spill but keeps its tail.
  const rows = [row("a"), row("b"), row("c", last)];
  const lights = rows.map((_, index) =>
    timelineLight(rows, index, { hasNewer: false, breaksBefore: () => false, ...context }),
  );
  expect(lights.map(({ emphasis, showTail }) => emphasis + (showTail ? " tail" : "")).join(", ")).toBe(
    expected,
  );
});

// `continueCard` is null here, which gives both the missing root and the fallback count of 1.
it("words a card whose root is gone", () => {
  const words = continueCardWords(row("And then", { editedAt: 1 }), { strings: en, tag: "en" }, 0);
  expect(words).toMatchObject({
    count: "1 message",
    root: "Original message unavailable",
    latest: "And then",
  });
  expect(words.label).toBe(
    `${en.continuedThought}. 1 message. Original: Original message unavailable. Latest: And then. ${words.footer}`,
  );
  expect(words.footer).toMatch(`${en.edited}, `);
});
