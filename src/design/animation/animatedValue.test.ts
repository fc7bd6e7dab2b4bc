/*
 * Plays timings and springs on a fake clock and checks the values on the way, the resting value
 * and what `onEnd` is told. The value takes its clock and frames from the object passed to it, so
 * a visible and a hidden tab differ here only in whether frames arrive.
 */
import { afterEach, beforeEach, expect, test, vi } from "vitest";
import { systemTimers } from "@/platform/timers";
import { settleSpring } from "../timing";
import { createAnimatedValue } from "./animatedValue";
import { easeOutCubic } from "./curves";

beforeEach(() => void vi.useFakeTimers());
afterEach(() => void vi.useRealTimers());

const visibleTab = {
  ...systemTimers,
  // Vitest fakes `Date` too, so this clock moves in step with the timers.
  now: () => Date.now(),
  nextFrame: (task: () => void) => systemTimers.after(10, task),
};
/**
 * Takes the frame request but never runs it, and returns a cancel function that does nothing.
 */
const hiddenTab = { ...visibleTab, nextFrame: () => () => {} };

test("a timing waits, follows its curve and reports that it finished", () => {
  const value = createAnimatedValue(0, visibleTab);
  const onEnd = vi.fn();
  value.timing(80, { duration: 200, delay: 50, easing: easeOutCubic }, onEnd);
  vi.advanceTimersByTime(50);
  expect(value.get()).toBe(0);
  vi.advanceTimersByTime(100);
  // After 150 ms, less the delay of 50, half of the 200 ms has passed: 1 - 0.5³ = 0.875, and 0.875
  // × 80 = 70.
  expect(value.get()).toBeCloseTo(70);
  vi.runAllTimers();
  expect([value.get(), onEnd.mock.calls]).toEqual([80, [[true]]]);
});

test("a new target interrupts, and starts from where the value stands", () => {
  const value = createAnimatedValue(0, visibleTab);
  const onEnd = vi.fn();
  value.timing(100, { duration: 200 }, onEnd);
  vi.advanceTimersByTime(100);
  const halfWay = value.get();
  value.timing(0, { duration: 200 });
  expect(value.get()).toBe(halfWay);
  vi.runAllTimers();
  // The single `false` belongs to the first timing, which was interrupted; the second has no
  // callback.
  expect([value.get(), onEnd.mock.calls]).toEqual([0, [[false]]]);
});

test("the end comes in a hidden tab too", () => {
  const value = createAnimatedValue(0, hiddenTab);
  const onEnd = vi.fn();
  value.spring(1, settleSpring, onEnd);
  vi.runAllTimers();
  expect([value.get(), onEnd.mock.calls]).toEqual([1, [[true]]]);
});

test.each([
  ["the settling spring", settleSpring, false],
  ["a loose spring", { ...settleSpring, damping: 8 }, true],
  ["a fast release", { ...settleSpring, velocity: -9000 }, true],
  ["a clamped fast release", { ...settleSpring, velocity: -9000, overshootClamping: true }, false],
])("%s comes to rest", (_, spring, overshoots) => {
  const value = createAnimatedValue(100, visibleTab);
  const path: number[] = [];
  value.subscribe(() => path.push(value.get()));
  value.spring(0, spring);
  vi.runAllTimers();
  // The way leads from 100 down to 0, so a value below 0 is an overshoot. Clamping prevents it
  // even at the same release speed.
  expect([path.at(-1), Math.min(...path) < 0]).toEqual([0, overshoots]);
});
