/*
 * Drives `createFocusFollow` with a list that only records its moves, and a clock set by hand. An
 * animated scroll to the end is noted as "glide", an immediate one as "jump", and a scroll to a
 * row as its offset.
 */
import { expect, test } from "vitest";
import { createFocusFollow } from "./focusFollow";

const VIEWPORT = 500;

function setUp(anchoring = false) {
  const moves: (string | number)[] = [];
  const clock = { now: 0 };
  const follow = createFocusFollow(
    {
      scrollToEnd: (animated) => void moves.push(animated ? "glide" : "jump"),
      scrollTo: (offsetY) => void moves.push(offsetY),
      now: () => clock.now,
    },
    anchoring,
  );
  // The first height replaces 0, which doesn't count as a change, so no move is recorded.
  follow.viewportChanged(VIEWPORT);
  function dragTo(offsetY: number, contentHeight: number) {
    follow.userScrollStarted();
    follow.scrolled({ offsetY, contentHeight, viewportHeight: VIEWPORT, bottomInset: 0 });
    follow.userScrollEnded();
  }
  // Empties the record as it reads it.
  return { follow, clock, dragTo, taken: () => moves.splice(0) };
}

test("the first filling and growth within 600 ms land at once, later growth glides", () => {
  const { follow, clock, taken } = setUp();
  follow.contentChanged(1000);
  clock.now = 599;
  follow.contentChanged(1100);
  clock.now = 600;
  follow.contentChanged(1200);
  // Shrinking moves nothing; the last "jump" comes from the new viewport height.
  follow.contentChanged(1150);
  follow.viewportChanged(300);
  expect(taken()).toEqual(["jump", "jump", "glide", "jump"]);
});

test("a drag away stops following until the list is within 48 of its end, or something is added", () => {
  const { follow, dragTo, taken } = setUp();
  follow.contentChanged(1000);
  taken();
  // 1000 - 451 - 500 leaves 49, just too far; below, 1100 - 552 - 500 leaves 48.
  dragTo(451, 1000);
  follow.contentChanged(1100);
  expect(taken()).toEqual([]);
  dragTo(552, 1100);
  follow.contentChanged(1200);
  dragTo(0, 1200);
  follow.followNextChange();
  follow.contentChanged(1300);
  expect(taken()).toEqual(["jump", "jump"]);
});

test.for([
  ["a row far down", 800, [300]],
  ["a row on the first screen", 200, [0]],
  ["a row that can't be measured", null, ["jump", "jump"]],
] as const)("a highlight is placed once: %s", ([, bottom, moves]) => {
  const { follow, taken } = setUp(true);
  follow.anchor(bottom, VIEWPORT);
  follow.contentChanged(2000);
  // The first call used up the anchor, even with null.
  follow.anchor(900, VIEWPORT);
  follow.contentChanged(2100);
  expect(taken()).toEqual(moves);
});
