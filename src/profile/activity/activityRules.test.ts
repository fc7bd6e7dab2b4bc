/*
 * Checks the pure rules for levels, the day window, streaks and month limits. Expected values are
 * written out by hand, and dates are fixed, so the results don't depend on the day of the run.
 */
import { afterEach, expect, test, vi } from "vitest";
import { localDayRange } from "@/domain";
import {
  activityLevel,
  activityWindowDays,
  clampMonth,
  longestStreak,
  monthBounds,
  weekColumns,
} from "./activityRules";

afterEach(() => void vi.unstubAllEnvs());

// The share is rounded up in quarters: 3 of 10 gives 1.2, hence level 2. A maximum of 0 gives
// level 0 and avoids the division.
test.each([
  [0, 10, 0],
  [1, 10, 1],
  [3, 10, 2],
  [10, 10, 4],
  [5, 0, 0],
])("%i of at most %i is level %i", (total, max, level) => {
  expect(activityLevel(total, max)).toBe(level);
});

// The start stays at January 5, 2025 for the whole week while the end moves: 52 * 7 + 1 is 365
// days on Sunday and 371 on Saturday, which fills 53 columns.
test.each([
  ["Sunday", 4, 365, 6],
  ["Wednesday", 7, 368, 3],
  ["Saturday", 10, 371, 0],
])("on a %s the window has 53 columns from a Sunday to today", (_, day, length, emptyPlaces) => {
  const today = { year: 2026, month: 0, day };
  const days = activityWindowDays(today);
  expect([days.length, days[0], days.at(-1)]).toEqual([length, { year: 2025, month: 0, day: 5 }, today]);
  const columns = weekColumns(days);
  expect([columns.length, columns.flat().filter((index) => index === null).length]).toEqual([
    53,
    emptyPlaces,
  ]);
});

// In Santiago the change skips midnight itself.
test.each([
  ["Europe/Lisbon", 2, 29],
  ["America/Santiago", 8, 6],
])("a streak goes on across the change to summer time in %s", (zone, month, change) => {
  // Set before any date is built, since the ranges and the written times both depend on the zone.
  vi.stubEnv("TZ", zone);
  const ranges = activityWindowDays({ year: 2026, month: 11, day: 1 }).map(localDayRange);
  // An early and a late time on the day before, the day of and the day after the change. A range
  // of the wrong length would put one of them in a neighbouring day.
  const written = [-1, 0, 1].flatMap((offset) =>
    [1, 23].map((hour) => +new Date(2026, month, change + offset, hour, 30)),
  );
  const totals = ranges.map(
    (day) => written.filter((at) => at >= day.startInstant && at < day.endInstant).length,
  );
  expect([totals.filter(Boolean), longestStreak(totals)]).toEqual([[2, 2, 2], 3]);
  // Both the short and the long day must lie in the window, or the test wouldn't cover a change.
  const hours = ranges.map(({ startInstant, endInstant }) => (endInstant - startInstant) / 3_600_000);
  expect(new Set(hours)).toEqual(new Set([23, 24, 25]));
});

test("a month is held between the first activity and today", () => {
  const month = (month: number, day = 1) => ({ year: 2026, month, day });
  const bounds = monthBounds(+new Date(2026, 2, 15), month(5, 20));
  // Day 9 goes in and day 1 comes out.
  expect([0, 3, 9].map((wanted) => clampMonth(month(wanted, 9), bounds))).toEqual([
    month(2),
    month(3),
    month(5),
  ]);
  // Without a first activity there is no lower limit.
  expect(clampMonth(month(0), monthBounds(null, month(5)))).toEqual(month(0));
});
