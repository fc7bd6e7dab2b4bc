/*
 * Answers two questions about a conversation's days: which of them hold a live message, and which
 * message to go to for a given day. A day is a pair of instants from the caller, start included
 * and end excluded, so adjoining days never share a message. Both reads check their days before
 * they query.
 */
import type { SqlDriver } from "@/database";
import type { DayRange, MessageCursor } from "../records/types";

const MAX_DAYS = 31;

/**
 * Starts at FROM so that both queries can put their own columns before it and further conditions
 * after it.
 */
const LIVE_MESSAGES = `FROM messages m WHERE m.conversation_id = ?1 AND m.deleted_at_ms IS NULL
  AND EXISTS (SELECT 1 FROM conversations WHERE id = ?1 AND deleted_at_ms IS NULL)`;

/**
 * Each day travels as a [start, end] pair in a JSON array; ordering by its index makes answers
 * line up with the days asked for.
 */
const PRESENCE_SQL = `SELECT EXISTS (SELECT 1 ${LIVE_MESSAGES}
    AND m.created_at_ms >= day.value ->> 0 AND m.created_at_ms < day.value ->> 1) AS present
  FROM json_each(?2) day ORDER BY day.key`;

type Side = "within" | "before" | "after";

/**
 * SQLite allows ORDER BY and LIMIT only at the end of a UNION, so each part is wrapped in a select
 * of its own.
 */
const firstOf = (side: Side, range: string, order: "ASC" | "DESC") =>
  `SELECT * FROM (SELECT '${side}' AS side, m.id, m.created_at_ms AS createdAt ${LIVE_MESSAGES} AND ${range}
    ORDER BY m.created_at_ms ${order}, m.id ${order} LIMIT 1)`;

const AROUND_DAY_SQL = [
  firstOf("within", "m.created_at_ms >= ?2 AND m.created_at_ms < ?3", "ASC"),
  firstOf("before", "m.created_at_ms < ?2", "DESC"),
  firstOf("after", "m.created_at_ms >= ?3", "ASC"),
].join(" UNION ALL ");

/** The noun names what was asked for in the error's text. */
export function assertDay({ startInstant, endInstant }: DayRange, noun: "message" | "activity"): void {
  if (
    !Number.isSafeInteger(startInstant) ||
    !Number.isSafeInteger(endInstant) ||
    startInstant >= endInstant
  ) {
    throw new RangeError(`Invalid ${noun} day range`);
  }
}

export function assertContiguousDays(days: readonly DayRange[], noun: "message" | "activity"): void {
  if (days.length < 1 || days.length > MAX_DAYS) throw new RangeError("Expected 1–31 contiguous days");
  days.forEach((day, index) => {
    assertDay(day, noun);
    if (index > 0 && day.startInstant !== days[index - 1]?.endInstant) {
      throw new RangeError(`Non-contiguous ${noun} days`);
    }
  });
}

/** For each of up to 31 adjoining days, whether the conversation has a live message in it. */
export async function readDayPresence(
  driver: SqlDriver,
  conversationId: string,
  days: readonly DayRange[],
): Promise<boolean[]> {
  assertContiguousDays(days, "message");
  const rows = await driver.getAllAsync<{ present: number }>(PRESENCE_SQL, [
    conversationId,
    JSON.stringify(days.map((day) => [day.startInstant, day.endInstant])),
  ]);
  return rows.map((row) => row.present === 1);
}

/** The day's first message; for an empty day the nearest one, and of two equally near the earlier. */
export async function readMessageForDay(
  driver: SqlDriver,
  conversationId: string,
  day: DayRange,
): Promise<MessageCursor | null> {
  assertDay(day, "message");
  const rows = await driver.getAllAsync<MessageCursor & { side: Side }>(AROUND_DAY_SQL, [
    conversationId,
    day.startInstant,
    day.endInstant,
  ]);
  // A side without a message has no row and comes out undefined.
  const { within, before, after }: Partial<Record<Side, MessageCursor>> = Object.fromEntries(
    rows.map(({ side, id, createdAt }) => [side, { id, createdAt }]),
  );
  if (within) return within;
  if (!before || !after) return before ?? after ?? null;
  // Distances run from the day's edges. For 100 to 200, messages at 80 and 220 are both 20 away
  // and 80 wins; with 70 and 210 it is 30 against 10, so 210.
  return day.startInstant - before.createdAt <= after.createdAt - day.endInstant ? before : after;
}
