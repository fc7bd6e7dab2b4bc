/*
 * Checks the verdicts of `judgePan` around its limits, and the velocity that `withSample` and
 * `velocityOf` give together.
 */
import { expect, test } from "vitest";
import { judgePan, type PanRule, type PointerSample, velocityOf, withSample } from "./panRules";

const rightwards: PanRule = { axis: "x", direction: 1, startDistance: 8, failDistance: 12 };
const steep: PanRule = { axis: "y", startDistance: 6 };

test.each([
  [rightwards, 8, 0, "wait"],
  [rightwards, 9, 12, "start"],
  [rightwards, -30, 0, "wait"],
  [rightwards, 5, -13, "fail"],
  [rightwards, 40, 13, "start"],
  [steep, 3, -7, "start"],
  [steep, 9, 7, "wait"],
])("%j at %i, %i is %s", (rule, dx, dy, verdict) => {
  expect(judgePan(rule, dx, dy)).toBe(verdict);
});

test("the velocity is that of the last 100 ms", () => {
  const at = (time: number, x: number) => ({ time, x, y: 0 });
  // The sample at 500 drops the one at 0, so 50 px in 50 ms remain. The one at 700 then stands
  // alone, which gives 0.
  const flick = [at(0, 0), at(500, 10), at(550, 60)].reduce<PointerSample[]>(withSample, []);
  expect(velocityOf(flick).velocityX).toBe(1000);
  expect(velocityOf(withSample(flick, at(700, 60))).velocityX).toBe(0);
});
