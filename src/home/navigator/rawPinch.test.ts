/*
 * Feeds touch positions straight to the pinch observer, without a page, and records what it
 * reports.
 */
import { expect, test } from "vitest";
import { watchRawPinch } from "./rawPinch";

const fingers = (...xs: number[]) => ({ touches: xs.map((x) => ({ x, y: 0 })), changed: [] });

// The limits are 0.8 and 1 / 0.8 = 1.25, both exclusive: 80 and 125 stay silent, 79 and 126
// report. A report clears the start, so the later moves add nothing.
test.each([
  ["closing to exactly 0.8", [[0, 100]], [80], []],
  ["closing further, however far", [[0, 100]], [79, 20], ["in"]],
  ["spreading", [[0, 100]], [125, 126, 200], ["out"]],
  [
    "a third finger",
    [
      [0, 100],
      [0, 100, 50],
    ],
    [20],
    [],
  ],
  ["a start at one point", [[0, 0]], [200], []],
])("a raw pinch: %s", (_, starts, moves, expected) => {
  const calls: string[] = [];
  const pinch = watchRawPinch(() => ({
    onPinchIn: () => calls.push("in"),
    onPinchOut: () => calls.push("out"),
  }));
  for (const start of starts) pinch.onStart?.(fingers(...start));
  for (const x of moves) pinch.onMove?.(fingers(0, x));
  expect(calls).toEqual(expected);
});
