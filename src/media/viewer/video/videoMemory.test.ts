/*
 * Checks which reports replace, clear or leave a remembered position, and which video drops out at
 * the limit.
 */
import { expect, test } from "vitest";
import { recallVideoPosition, rememberVideoPosition } from "./videoMemory";

test.for([
  [0.4, 10, 0],
  [9.2, 10, 9.2],
  [9.3, 10, 0],
  [9.3, 0, 9.3],
  [Number.NaN, 10, 5],
] as const)("a report of %d s of %d", ([time, duration, kept]) => {
  rememberVideoPosition("clip", 5, 10);
  rememberVideoPosition("clip", time, duration);
  expect(recallVideoPosition("clip")).toBe(kept);
});

test("the 40 videos that were written last are kept", () => {
  // Writing 0 again moves it behind 1, so when 40 arrives as the 41st entry, 1 is the oldest and
  // goes.
  for (const video of [...Array(40).keys(), 0, 40]) rememberVideoPosition(String(video), 5, 10);
  expect(["0", "1", "2", "40"].map(recallVideoPosition)).toEqual([5, 0, 5, 5]);
});
