/*
 * Checks the arithmetic of the trim bar with plain numbers, without a video or a page.
 */
import { expect, it } from "vitest";
import {
  canSave,
  dragHandle,
  formatTrimTime,
  frameTimes,
  moveHandle,
  previewStartMs,
  xToMs,
} from "./trimRange";

const range = (startMs: number, endMs: number) => ({ startMs, endMs });

// 9500 stops at 9000, a second before the end. A video of 800 ms leaves its start no room at all,
// and a target that is no number leaves the handle in place.
it.each([
  ["start", 9500, 10_000, range(9000, 10_000)],
  ["end", 500, 10_000, range(0, 1000)],
  ["end", 20_000, 10_000, range(0, 10_000)],
  ["start", 500, 800, range(0, 800)],
  ["start", Number.NaN, 10_000, range(0, 10_000)],
] as const)("moves the %s to %d of %d within the limits", (handle, target, duration, moved) => {
  expect(moveHandle(range(0, duration), handle, target, duration)).toEqual(moved);
});

it("drags by the bar's share, and not on a bar without width", () => {
  expect(dragHandle(range(0, 10_000), "end", -75, 300, 10_000)).toEqual(range(0, 7500));
  expect(dragHandle(range(0, 10_000), "end", -75, 0, 10_000)).toEqual(range(0, 10_000));
});

it("reads a place on the bar as a time within the video", () => {
  expect([-5, 100, 400].map((x) => xToMs(x, 300, 10_000))).toEqual([0, 3333, 10_000]);
});

// 9999.6 rounds to 10 000, so an end of 10 000 cuts nothing off, and 999 is too short.
it("saves only a real cut of a second or more", () => {
  expect([10_000, 9000, 999].map((end) => canSave(range(0, end), 9999.6))).toEqual([false, true, false]);
});

// With the end at 5000, a preview at 4960 is past 4950 and starts over.
it("times the frames, the preview and the readouts", () => {
  expect(frameTimes(10_000, 4)).toEqual([1.25, 3.75, 6.25, 8.75]);
  expect([4960, 3000, 500].map((at) => previewStartMs(range(1000, 5000), at))).toEqual([1000, 3000, 1000]);
  expect([-1, 59_999, 3_600_000].map(formatTrimTime)).toEqual(["0:00.0", "0:59.9", "60:00.0"]);
});
