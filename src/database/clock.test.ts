/*
 * Feeds the clock scripted wall times and compares its readings.
 */
import { expect, it } from "vitest";
import { createRisingClock } from "./clock";

// 4500 is only 501 behind the last reading, 5001, so 5002 follows; 2000 is 4000 behind 6000 and is
// taken as it stands.
it("keeps rising while the wall clock stands or lags, and follows a real jump back", () => {
  const wall = [5000, 5000, 4500, 6000, 2000];
  const clock = createRisingClock(() => wall.shift() as number);
  expect(Array.from({ length: 5 }, clock.now)).toEqual([5000, 5001, 5002, 6000, 2000]);
});

it("never falls back by itself, however often it is read in one instant", () => {
  const clock = createRisingClock(() => 5000);
  expect(Array.from({ length: 1500 }, clock.now).at(-1)).toBe(6499);
});
