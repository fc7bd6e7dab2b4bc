/*
 * Checks the rules behind favourites and pins as plain functions, without rendering: chip text,
 * swipes, list rows, long messages and the pending jump.
 */
import { expect, test } from "vitest";
import type { MarkedMessage } from "@/repositories/client";
import { en } from "@/strings/tables/en";
import { pinChipText } from "./entryTexts";
import { buildFavoriteRows, isLongMessage } from "./favorites/favoriteRows";
import { setPendingJump, takePendingJump } from "./pendingJump";
import { swipeStep } from "./pinSwipe";

// 28 characters fit whole; 29 become 27 and an ellipsis. In the third row a cut after 27 units
// would halve the first leaf, so the whole emoji goes.
test.each([
  ["a".repeat(28), "a".repeat(28)],
  ["a".repeat(29), `${"a".repeat(27)}…`],
  [`${"a".repeat(26)}🌿🌿`, `${"a".repeat(26)}…`],
  [" \n ", "Empty message"],
])("the chip of %j", (text, shown) => {
  expect(pinChipText({ text }, en)).toBe(shown);
});

// In order: far enough, fast enough, neither, and a mostly vertical swipe whose dy of 30 outweighs
// the dx of -25.
test.each([
  [-30, 0, 0, 1],
  [-20, 0, -500, 1],
  [-20, 0, -300, 0],
  [-25, 30, 0, -1],
])("a swipe by %i, %i at %i turns the pins by %i", (dx, dy, velocityX, step) => {
  expect(swipeStep({ dx, dy, velocityX, velocityY: 0 })).toBe(step);
});

// Case and accents don't count, so "CAFÉ" finds "cafeteria" too. An entry without text shows only
// when the query is blank.
test.each([
  [" ", "day 2, c, b, day 1, a"],
  ["CAFÉ", "day 2, b, day 1, a"],
  ["none", ""],
])("the favourites' rows for %j", (query, outline) => {
  const favorites = [
    { messageId: "a", createdAt: 1, text: "Café" },
    { messageId: "b", createdAt: 2, text: "cafeteria" },
    { messageId: "c", createdAt: 2, text: null },
  ] as MarkedMessage[];
  const rows = buildFavoriteRows(favorites, query, (time) => `day ${time}`);
  expect(rows.map((row) => (row.kind === "date" ? row.label : row.key)).join(", ")).toBe(outline);
});

// 408 characters are 12 lines of 34; one more begins the thirteenth.
test("a favourite is long from its thirteenth line on", () => {
  expect([408, 409].map((length) => isLongMessage("a".repeat(length), 12))).toEqual([false, true]);
});

test("a jump waits for its own conversation, and is taken once", () => {
  setPendingJump("mine", "message");
  expect(["other", "mine", "mine"].map(takePendingJump)).toEqual([undefined, "message", undefined]);
});
