/*
 * Checks releases on both sides of the limits: half of 76 px is 38, so 40 opens and 37 closes; 0.6
 * of 400 px is 240.
 */
import { expect, test } from "vitest";
import { swipeOutcome } from "./swipeOutcome";

test.each([
  [30, 0, false, "close"],
  [40, 0, false, "open"],
  [20, 700, false, "open"],
  [16, 700, false, "close"],
  [400, 2000, false, "open"],
  [244, 0, true, "delete"],
  [239, 0, true, "open"],
  [37, 0, true, "close"],
])("released at %i of 400 px and %i px/s, open before: %s → %s", (offset, velocity, startedOpen, outcome) => {
  expect(swipeOutcome(offset, 400, velocity, startedOpen)).toBe(outcome);
});
