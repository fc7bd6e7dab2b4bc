/*
 * Pins the exact path of one small box and counts the scallops of a box narrower than its two
 * bumps.
 */
import { expect, test } from "vitest";
import { cloudPath } from "./cloudPath";

test("a cloud has at least two scallops on each edge, however small it is", () => {
  expect(cloudPath(40, 30)).toBe(
    "M5 5A8.4 8.4 0 0 1 20 5A8.4 8.4 0 0 1 35 5A5.6 5.6 0 0 1 35 15A5.6 5.6 0 0 1 35 25" +
      "A8.4 8.4 0 0 1 20 25A8.4 8.4 0 0 1 5 25A5.6 5.6 0 0 1 5 15A5.6 5.6 0 0 1 5 5Z",
  );
  expect(cloudPath(8, 8).match(/A0.28 0.28 /g)).toHaveLength(8);
});
