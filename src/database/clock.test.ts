import { expect, it } from "vitest";
import { createRisingClock } from "./clock";

it("keeps rising while the wall clock stands or lags, and follows a real jump back", () => {
  const wall = [5000, 5000, 4500, 6000, 2000];
  const clock = createRisingClock(() => wall.shift() as number);
  expect(Array.from({ length: 5 }, clock.now)).toEqual([5000, 5001, 5002, 6000, 2000]);
});
