/*
 * Checks calendar arithmetic in the device's time zone: shifting months, listing a month's days,
 * and the instants at which a day begins and ends.
 */
import { afterEach, expect, test, vi } from "vitest";
import { localDay, localDayRange, monthDays, sameDay, shiftMonth } from "./localDays";

// Undoes the stubbed time zone, so that it doesn't reach another test.
afterEach(() => vi.unstubAllEnvs());

test("months shift over the ends of short months and of years", () => {
  const january31 = { year: 2028, month: 0, day: 31 };
  // The day is reset to 1, so 31 January can't spill over into March.
  expect(shiftMonth(january31, 1)).toEqual({ year: 2028, month: 1, day: 1 });
  expect(shiftMonth(january31, -1)).toEqual({ year: 2027, month: 11, day: 1 });
  expect(monthDays(shiftMonth(january31, 1)).at(-1)).toEqual({ year: 2028, month: 1, day: 29 });
});

test("a day reaches from midnight to midnight, also when the clocks change", () => {
  vi.stubEnv("TZ", "Europe/Lisbon");
  const day = { year: 2026, month: 2, day: 29 };
  const { startInstant, endInstant } = localDayRange(day);
  // On 29 March 2026 Lisbon's clocks go forward, so this day lacks an hour.
  expect((endInstant - startInstant) / 3_600_000).toBe(23);
  const instants = [startInstant - 1, startInstant, endInstant - 1, endInstant];
  expect(instants.map((instant) => sameDay(localDay(instant), day))).toEqual([false, true, true, false]);
  expect(sameDay(null, day)).toBe(false);
});
