import { localDay, localDayRange } from "@/domain";
import { dateTimeFormat, shortDate } from "@/message/dateTimeFormat";
import { stringsForLanguageTag } from "@/strings/language";

const DAY_MS = 86_400_000;
const WEEK_DAYS = 7;

const midnightOf = (instant: number) => localDayRange(localDay(instant)).startInstant;

/** The time for today, "Yesterday", the weekday within a week, and the date beyond it. */
export function formatConversationTimestamp(timestamp: number, now: number, tag: string): string {
  // Rounded, because a day on which the clocks change isn't 24 hours long.
  const daysAgo = Math.round((midnightOf(now) - midnightOf(timestamp)) / DAY_MS);
  if (daysAgo === 0) return dateTimeFormat(tag, { hour: "numeric", minute: "2-digit" }).format(timestamp);
  if (daysAgo === 1) return stringsForLanguageTag(tag).yesterday;
  if (daysAgo < WEEK_DAYS) return dateTimeFormat(tag, { weekday: "short" }).format(timestamp);
  return dateTimeFormat(tag, shortDate(timestamp, now)).format(timestamp);
}
