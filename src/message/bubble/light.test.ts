/*
 * Checks the curve of the light at chosen places and the gradient text built from it.
 */
import { expect, test } from "vitest";
import { HAZE_STOPS, hazeBackgroundImage } from "./light";

test("the light leaves the top of its band alone and rises smoothly to the bottom edge", () => {
  const shareAt = (place: number) => HAZE_STOPS.find(({ at }) => at === place)?.share;
  expect([18.8, 25, 50, 75, 100].map(shareAt)).toEqual([0, 0.011, 0.316, 0.768, 1]);

  // At full share, 0.53 of 100 gives 53; the band ends at 60 + 2 = 62px.
  const gradient = hazeBackgroundImage("#000000", "#646464", 0.53, 2);
  expect(gradient).toContain("to top, rgb(53, 53, 53) 0px, rgb(53, 53, 53) 2px, ");
  expect(gradient).toMatch(/rgb\(0, 0, 0\) 62px\)$/);
});
