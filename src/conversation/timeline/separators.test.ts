/*
 * Checks when a message gets a label and whether that includes the date.
 */
import { expect, it } from "vitest";
import { timelineSeparatorLabel } from "./separators";

/**
 * Months count from zero, so 3 is April. Local parts keep the expected texts the same in other
 * time zones.
 */
const NOON = new Date(2026, 3, 14, 12).getTime();
const MIDNIGHT = new Date(2026, 3, 15).getTime();
const HOUR = 3_600_000;

it.each([
  ["the first message", NOON, null, "14 Apr 2026 · 12:00"],
  ["just under an hour", NOON, NOON - HOUR + 1, null],
  ["an hour", NOON, NOON - HOUR, "12:00"],
  ["a minute over midnight", MIDNIGHT, MIDNIGHT - 60_000, "15 Apr 2026 · 0:00"],
  ["an earlier time on the same day", NOON, NOON + 2 * HOUR, null],
])("the label after %s", (_, createdAt, previous, label) => {
  expect(timelineSeparatorLabel(createdAt, previous, "en-GB")).toBe(label);
});
