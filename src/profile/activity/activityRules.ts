import { type DomainEvent, type LocalDay, localDay, noonOf, shiftMonth } from "@/domain";
import type { ActivityCounts } from "@/repositories/client";

/** The 52 whole weeks before this one, and this one. */
export const ACTIVITY_WEEKS = 53;

/** The strength of the accent colour for each level. */
export const ACTIVITY_LEVEL_OPACITY = [0, 0.18, 0.32, 0.5, 0.7] as const;

const CHANGES = new Set<DomainEvent["type"]>([
  "message.created",
  "message.updated",
  "message.deleted",
  "message.moved",
  "conversation.deleted",
  "conversation.restored",
  "conversation.updated",
]);

/** Whether the change may have altered what was written on some day. */
export const changesActivity = ({ type }: DomainEvent) => CHANGES.has(type);

export const activityTotal = ({ created, edited }: ActivityCounts) => created + edited;

/** 0 without activity, else 1 to 4 by the share of the busiest day. */
export function activityLevel(total: number, max: number): number {
  return total > 0 && max > 0 ? Math.min(4, Math.ceil((4 * total) / max)) : 0;
}

export function longestStreak(totals: readonly number[]): number {
  let run = 0;
  let longest = 0;
  for (const total of totals) {
    run = total > 0 ? run + 1 : 0;
    longest = Math.max(longest, run);
  }
  return longest;
}

const daysLater = (from: LocalDay, count: number) => localDay(noonOf({ ...from, day: from.day + count }));

const daysBefore = (day: LocalDay) => (ACTIVITY_WEEKS - 1) * 7 + noonOf(day).getDay();

/** Always a Sunday. */
export const activityWindowStart = (today: LocalDay) => daysLater(today, -daysBefore(today));

/** From the window's start to today, oldest first. */
export function activityWindowDays(today: LocalDay): LocalDay[] {
  const start = activityWindowStart(today);
  return Array.from({ length: daysBefore(today) + 1 }, (_, index) => daysLater(start, index));
}

export function chunkDays<Day>(days: readonly Day[], size = 31): Day[][] {
  return Array.from({ length: Math.ceil(days.length / size) }, (_, at) =>
    days.slice(at * size, (at + 1) * size),
  );
}

/** The days as columns from Sunday to Saturday. Each place holds an index into `days`, or null. */
export function weekColumns(days: readonly LocalDay[]): (number | null)[][] {
  const lead = days[0] ? noonOf(days[0]).getDay() : 0;
  const length = Math.ceil((lead + days.length) / 7) * 7;
  const places = Array.from({ length }, (_, place) => (days[place - lead] ? place - lead : null));
  return chunkDays(places, 7);
}

export const monthIndex = ({ year, month }: LocalDay) => year * 12 + month;

export interface MonthBounds {
  first: LocalDay | null;
  last: LocalDay;
}

export function monthBounds(firstAt: number | null | undefined, last: LocalDay): MonthBounds {
  return { first: typeof firstAt === "number" ? shiftMonth(localDay(firstAt), 0) : null, last };
}

/** The first day of that month, or of the nearest one within the bounds. */
export function clampMonth(month: LocalDay, { first, last }: MonthBounds): LocalDay {
  if (first && monthIndex(month) < monthIndex(first)) return first;
  return shiftMonth(monthIndex(month) > monthIndex(last) ? last : month, 0);
}
