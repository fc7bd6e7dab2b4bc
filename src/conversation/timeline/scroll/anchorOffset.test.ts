/*
 * Checks the anchored offset against one set of measures, with a case changing just what it needs.
 */
import { expect, it } from "vitest";
import { type AnchorMeasures, computeExactAnchorOffset } from "./anchorOffset";

const MEASURES: AnchorMeasures = {
  firstItemOffset: 0,
  itemY: 1000,
  itemHeight: 100,
  viewportHeight: 800,
  obscuredTop: 100,
  obscuredBottom: 100,
  gap: 8,
  contentHeight: 5000,
  bottomInset: 0,
  placement: "upper",
};

// Unchanged, 800 - 100 - 100 - 8 = 592 is visible, a fifth of it is 118.4, and 1000 - (100 +
// 118.4) = 781.6. A height of 400 is over two thirds of 592, so that row goes above the dock: 1400
// - 692 = 708.
it.each([
  ["a fifth of the visible height below the header", {}, 781.6],
  ["at least three gaps below it", { viewportHeight: 300, itemHeight: 40 }, 876],
  ["above the dock when it is tall", { itemHeight: 400 }, 708],
  ["at its top when it is taller than the screen", { itemHeight: 1400 }, 892],
  ["no farther than the end", { contentHeight: 1200 }, 400],
  ["no farther than the start", { itemY: 20 }, 0],
])("places a row %s", (_, change, offset) => {
  expect(computeExactAnchorOffset({ ...MEASURES, ...change })).toBeCloseTo(offset);
});
