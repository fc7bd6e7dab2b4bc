/*
 * Feeds lists of wheel turns to a fresh `createSwipeStarts` and counts how often it answers true.
 * The helpers build a touchpad's curve or a mouse's equal notches, and then merge or crowd the
 * turns as a held-up page would. Times are plain numbers, so no clock or browser event takes part.
 */
import { expect, test } from "vitest";
import { createSwipeStarts } from "./wheelRules";

type Turns = [time: number, distance: number][];

/** A touchpad's turns: they grow quickly and fade slowly. */
const swipe = (start: number, end: number): Turns =>
  Array.from({ length: (end - start) / 12 }, (_, index) => [
    start + index * 12,
    Math.ceil(index < 10 ? 6 * (index + 1) : 60 * Math.exp((10 - index) / 15)),
  ]);

const notches = (every: number, distance: number): Turns =>
  [0, 1, 2, 3].map((index) => [index * every, distance]);

/** A busy page gets what has come meanwhile as one. */
const late = (turns: Turns, count: number): Turns =>
  turns.flatMap(([time], index) =>
    index % count === count - 1
      ? [[time, turns.slice(index + 1 - count, index + 1).reduce((sum, [, distance]) => sum + distance, 0)]]
      : [],
  );

/** A held-up page may also get them one by one in a burst. */
const burst = swipe(0, 1200).map(([time, distance], index): Turns[number] => [
  index > 20 && index < 28 ? 336 : time,
  distance,
]);

/**
 * The first swipe's last turn comes at 408 and still measures 13, so only 12 ms part the two: no
 * pause helps, and the growing speed alone must show the second.
 */
const quickSwipes = [...swipe(0, 420), ...swipe(420, 1320)];

test.each<[string, Turns, number]>([
  ["a swipe", swipe(0, 1200), 1],
  ["a swipe on a busy page", late(swipe(0, 1200), 7), 1],
  ["a swipe on a page that hardly answers", late(swipe(0, 1200), 10), 1],
  ["a swipe that ends in a burst", burst, 1],
  ["two quick swipes", quickSwipes, 2],
  ["two quick swipes on a busy page", late(quickSwipes, 5), 2],
  ["quick notches", notches(80, 100), 4],
  ["slow notches", notches(300, 120), 4],
  ["quick notches of few pixels", notches(80, 13), 4],
  ["a finger that rests", notches(16, 2), 0],
])("%s", (_, turns, steps) => {
  // It remembers the turns before, so each row needs its own.
  const startsSwipe = createSwipeStarts();
  expect(turns.filter(([time, distance]) => startsSwipe(time, distance))).toHaveLength(steps);
});
