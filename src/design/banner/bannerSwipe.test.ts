/*
 * Checks both sides of the release distance of 24: 25 downwards stands at 25 / 4 = 6.25, while 400
 * stops at 18.
 */
import { expect, test } from "vitest";
import { draggedOffset, swipeOutcome } from "./bannerSwipe";

test.each([
  [-25, true, -25, "dismiss"],
  [-24, true, -24, "stay"],
  [24, true, 6, "stay"],
  [25, true, 6.25, "expand"],
  [400, false, 18, "stay"],
])("a drag of %d (undo offered: %s) stands at %d and ends in %s", (dy, offersUndo, offset, outcome) => {
  expect([draggedOffset(dy), swipeOutcome(dy, offersUndo)]).toEqual([offset, outcome]);
});
