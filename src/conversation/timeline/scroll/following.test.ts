/*
 * Checks how distance from the end and the person's own drag together decide following.
 */
import { expect, it } from "vitest";
import { nextFollowing } from "./following";

it.each([
  [48, false, true, true],
  [-300, false, false, true],
  [49, true, true, false],
  [49, true, false, true],
  [49, false, false, false],
])("%i above the end, following %s, dragged %s: follows %s", (distance, was, dragged, follows) => {
  // At offset 1200 the end is exactly reached: 2000 - (1200 + 800) = 0.
  const metrics = { offsetY: 1200 - distance, contentHeight: 2000, viewportHeight: 800, bottomInset: 0 };
  expect(nextFollowing(was, metrics, dragged)).toBe(follows);
});
