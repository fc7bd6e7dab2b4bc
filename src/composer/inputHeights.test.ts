/*
 * Pins input heights against font scale, line count and window height, bounds included.
 */
import { expect, it } from "vitest";
import {
  getComposerMaxInputHeight,
  getComposerRetractedInputHeight,
  getEditBubbleInputHeight,
} from "./inputHeights";

// Scale 3 counts as 2, so four lines give 22 + 4 × 44 = 198.
it.each([
  [0.8, 110, 44],
  [1.5, 154, 55],
  [3, 198, 66],
])("at font scale %s the field is at most %i high, and %i when put away", (scale, most, retracted) => {
  expect([getComposerMaxInputHeight(scale), getComposerRetractedInputHeight(scale)]).toEqual([
    most,
    retracted,
  ]);
});

// 42% of 700 is 294, below the 330 of fourteen lines; at 80 the minimum of 44 wins.
it.each([
  [3, 700, 88],
  [20, 700, 294],
  [20, 1000, 330],
  [20, 80, 44],
])("an edit of %i lines in a window of %i is %i high", (lines, windowHeight, height) => {
  expect(getEditBubbleInputHeight(lines, 1, windowHeight)).toBe(height);
});
