/*
 * Samples both easings at five points against expected values.
 */
import { expect, test } from "vitest";
import { easeMessage, easeOut } from "./timing";

test.each([
  { ease: easeOut, values: [0.156, 0.607, 0.878, 0.976, 0.997] },
  { ease: easeMessage, values: [0.494, 0.826, 0.972, 0.998, 1] },
])("$ease.css follows its curve and ends exactly", ({ ease, values }) => {
  const errors = [0.1, 0.25, 0.5, 0.75, 0.9].map((progress, at) =>
    Math.abs(ease(progress) - (values[at] ?? 0)),
  );
  expect(Math.max(...errors)).toBeLessThan(0.001);
  // Exact, because `cubicBezier` returns 0 and 1 at the ends without bisecting.
  expect([ease(0), ease(1)]).toEqual([0, 1]);
});
