/*
 * Checks the deck's geometry and filtering as pure functions, with plain numbers and rows.
 */
import { expect, test } from "vitest";
import { conversationRow } from "@/testing/conversationRows";
import { spatialConversationRows, spatialFrame, spatialPage } from "./spatialModel";

// Positive travel or speed leads to the card before, negative to the one after. Even 900, three
// whole steps, turns one card, and the ends of the deck hold.
test.each([
  { from: 2, travel: 0, speed: 600, to: 1 },
  { from: 2, travel: 0, speed: -600, to: 3 },
  { from: 2, travel: 0, speed: 550, to: 2 },
  { from: 2, travel: -150, speed: 550, to: 3 },
  { from: 2, travel: 150, speed: 0, to: 2 },
  { from: 2, travel: 900, speed: 0, to: 1 },
  { from: 0, travel: 0, speed: 600, to: 0 },
  { from: 4, travel: 0, speed: -600, to: 4 },
])("a swipe %o", ({ from, travel, speed, to }) => {
  expect(spatialPage(from, travel, speed, 300, 5)).toBe(to);
});

test("a card stands between header and bar in the overview, and fills the frame when open", () => {
  // Between the bars 800 - 80 - 96 = 624 remain, so the unscaled height is 624 / 0.78 = 800.
  // Scaling about the centre takes 88 off the top, which y = -8 makes up for to reach 80. The
  // neighbour stands 400 * 0.78 + 18 = 330 away.
  const area = { width: 400, height: 800, top: 80, bottom: 96 };
  const { scale, height, x, y } = spatialFrame(3, 2, -1, area);
  expect([x, y + (height * (1 - scale)) / 2, height * scale]).toEqual(
    [330, 80, 624].map((n) => expect.closeTo(n)),
  );
  // Progress outside 0 to 1 is clamped: 2 here counts as 1, and -1 above as 0.
  expect(spatialFrame(2, 2, 2, area)).toEqual({ scale: 1, height: 800, radius: 0, x: 0, y: 0 });
});

test.each([
  ["all", null, ["plain", "pinned"]],
  ["all", ["plain", "old"], ["plain", "old"]],
  ["pinned", ["pinned", "old"], ["pinned"]],
  ["archived", null, ["old"]],
] as const)("the deck under %s with the matches %j", (filter, matches, ids) => {
  const rows = [
    conversationRow("plain"),
    conversationRow("pinned", { pinned: true }),
    conversationRow("old", { pinned: true, archived: true }),
  ];
  expect(spatialConversationRows(rows, filter, matches && new Set(matches)).map(({ id }) => id)).toEqual(ids);
});
