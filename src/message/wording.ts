import { countText } from "@/strings/counts";
import type { StringTable } from "@/strings/table";
import { en } from "@/strings/tables/en";
import { dateTimeFormat, shortDate } from "./dateTimeFormat";
import { onOneLine } from "./mediaLabels";

const CLOCK_24 = { hour: "2-digit", minute: "2-digit", hourCycle: "h23" } as const;
const TIME = { hour: "numeric", minute: "2-digit" } as const;

/** The time in a bubble's footer: "09:05" in every language. */
export function formatMessageTime(time: number, tag?: string): string {
  return dateTimeFormat(tag, CLOCK_24).format(time);
}

/** The time by the language's own clock, with its date unless it lies on the day of `now`. */
export function formatMessageTimestamp(time: number, now: number, tag: string): string {
  const sameDay = new Date(time).toDateString() === new Date(now).toDateString();
  return dateTimeFormat(tag, sameDay ? TIME : { ...shortDate(time, now), ...TIME }).format(time);
}

export function formatReplyCount(count: number, strings: StringTable = en): string {
  return countText(strings, "replies", count);
}

export function formatCombinedFrom(count: number, strings: StringTable = en): string {
  return countText(strings, "combinedFrom", count);
}

/** The screen readers' label of the line under a message with replies. */
export function replySummaryLabel(count: number, excerpt?: string | null, strings: StringTable = en): string {
  const replies = formatReplyCount(count, strings);
  const latest = onOneLine(excerpt);
  return latest ? `${replies}. ${strings.latest}: ${latest}` : replies;
}
