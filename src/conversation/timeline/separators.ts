import { localDay, sameDay } from "@/domain";
import { dateTimeFormat } from "@/message/dateTimeFormat";

const PAUSE_MS = 3_600_000;

/** What stands above a message: date and time on a new day, the time after an hour's pause, else null. */
export function timelineSeparatorLabel(
  createdAt: number,
  previousCreatedAt: number | null,
  tag: string,
): string | null {
  const newDay = previousCreatedAt === null || !sameDay(localDay(createdAt), localDay(previousCreatedAt));
  if (!newDay && createdAt - previousCreatedAt < PAUSE_MS) return null;
  const time = dateTimeFormat(tag, { hour: "numeric", minute: "2-digit" }).format(createdAt);
  if (!newDay) return time;
  const date = dateTimeFormat(tag, { day: "numeric", month: "short", year: "numeric" }).format(createdAt);
  return `${date} · ${time}`;
}
