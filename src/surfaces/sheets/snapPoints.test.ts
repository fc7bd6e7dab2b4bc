/*
 * Checks the pure snap arithmetic by tables, with rows placed on and just beside its limits.
 */
import { expect, test } from "vitest";
import { draggedPose, resolveSnapHeights, restingHeight, settleTarget } from "./snapPoints";

// Unreadable points become half the window, 800 / 2 = 400. Equal results merge, so -5 and 0 give a
// single 1.
test.each([
  [["50%", "92%"], 760, [400, 736]],
  [["92%", "50%"], 300, [300]],
  [[320, "320"], 700, [320, 700]],
  [["tall", Number.NaN], 700, [400]],
  [[-5, 0, 100.5], 700, [1, 101]],
  [["50%"], 0.4, [1]],
])("%j with %d available resolves to %j", (points, available, heights) => {
  expect(resolveSnapHeights(points, 800, available)).toEqual(heights);
});

// At 568 both snaps are 168 away and the lower wins. A speed of 1000 projects 400 to 280, exactly
// the 70% limit, and stays. From 600, a fling at 1400 closes only up to 600 * 1.02 = 612.
test.each([
  [[400, 736], 568, 0, true, 0],
  [[400, 736], 569, 0, true, 1],
  [[400, 736], 450, -2000, true, 1],
  [[400, 736], 400, 1000, true, 0],
  [[400, 736], 400, 1400, true, -1],
  [[400, 736], 400, 1400, false, 0],
  [[600, 736], 600, 1400, true, -1],
  [[600, 736], 613, 1400, true, 0],
  [[], 100, 0, true, 0],
])("%j released at %d with speed %d (closable: %s) settles at %d", (heights, at, speed, closable, index) => {
  expect(settleTarget(heights, at, speed, closable)).toBe(index);
});

test.each([
  [900, true, { height: 736, offset: 0 }],
  [500, true, { height: 500, offset: 0 }],
  [300, true, { height: 400, offset: 100 }],
  [300, false, { height: 400, offset: 0 }],
])("dragged to %d (closable: %s)", (wanted, closable, pose) => {
  expect(draggedPose([400, 736], wanted, closable)).toEqual(pose);
});

test.each([
  [-1, 0, 400],
  [5, 0, 736],
  [0, 300, 736],
])("index %d with a keyboard of %d rests at %d", (index, keyboard, height) => {
  expect(restingHeight([400, 736], index, keyboard)).toBe(height);
});
