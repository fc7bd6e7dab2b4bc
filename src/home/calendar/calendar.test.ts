/*
 * Runs the calendar on a test database whose messages lie close around a change of the clocks, and
 * checks which conversation and message a day opens. Lookups that are empty, failed or left behind
 * must open nothing. The last test checks the names of the grid's months, also in languages whose
 * own calendar differs.
 */
import { afterEach, expect, test, vi } from "vitest";
import { openTestDatabase } from "@/testing/database";
import { createCalendar } from "./calendar";
import { gridDateFormat } from "./gridDateFormat";

// Gives back the time zone that openCalendar replaces.
afterEach(() => vi.unstubAllEnvs());

/** The clocks go forward in the night before the 29th, which so has 23 hours. */
const SHORT_DAY = { year: 2026, month: 2, day: 29 };

async function openCalendar() {
  vi.stubEnv("TZ", "Europe/Lisbon");
  const { db, clock } = await openTestDatabase();
  const quiet = await db.conversations.createConversation({ title: "Quiet" });
  const busy = await db.conversations.createConversation({ title: "Busy" });
  const write = async ({ id }: { id: string }, time: string) => {
    clock.set(Date.parse(time));
    return db.sendMessage({ conversationId: id, text: time, draft: { kind: "none" } });
  };
  // Lisbon is at UTC until 01:00 on the 29th and an hour ahead after it, so that local day runs
  // from 00:00Z to 23:00Z. It holds two messages of "Busy" and one of "Quiet". A day taken as 24
  // hours would also include the two at 23:10Z and 23:20Z, and "Quiet" would win by three to two.
  await write(busy, "2026-03-28T23:59Z");
  await write(quiet, "2026-03-29T00:01Z");
  await write(busy, "2026-03-29T00:30Z");
  await write(busy, "2026-03-29T23:30+01:00");
  await write(quiet, "2026-03-30T00:10+01:00");
  await write(quiet, "2026-03-30T00:20+01:00");
  // "Busy" has three messages, and the middle one, of 00:30Z, is its first on the short day.
  const first = (await db.timeline.getLatestItems(busy.id, 3))[1]?.message.id;
  const onOpenDay = vi.fn();
  return {
    db,
    calendar: createCalendar(db.activity, SHORT_DAY, onOpenDay),
    onOpenDay,
    target: [busy.id, first],
  };
}

test("a day opens its busiest conversation at that day's first message, also when the clocks change", async () => {
  const { calendar, onOpenDay, target } = await openCalendar();
  await calendar.openDay(SHORT_DAY);
  expect(onOpenDay.mock.calls).toEqual([target]);
});

test("an empty day, a failure and a lookup that was left behind open nothing", async () => {
  const { db, calendar, onOpenDay } = await openCalendar();
  const emptyDay = { ...SHORT_DAY, day: 2 };
  await calendar.openDay(emptyDay);
  expect(calendar.state.getSnapshot()).toMatchObject({ selected: emptyDay, empty: emptyDay });

  for (const moveOn of [calendar.dropLookup, () => calendar.showMonth(SHORT_DAY)]) {
    // Not awaited yet, so that moveOn runs while the answer is still pending.
    const lookup = calendar.openDay(SHORT_DAY);
    moveOn();
    await lookup;
    expect(calendar.state.getSnapshot().dayStatus).toBe("idle");
  }

  // openDay catches the rejection, so awaiting it doesn't throw and the failure shows only in the
  // state.
  vi.spyOn(db.activity, "getActivityDaySummary").mockRejectedValue(new Error("unreadable"));
  await calendar.openDay(SHORT_DAY);
  expect(calendar.state.getSnapshot().dayStatus).toBe("error");
  expect(onOpenDay).not.toHaveBeenCalled();
});

// Persian has its own calendar with other months and so falls back to the Gregorian one; Thai
// shares the months and keeps its years, 2026 + 543 = 2569.
test.each([
  ["fa", "ژانویهٔ ۲۰۲۶"],
  ["th", "มกราคม 2569"],
  ["en", "January 2026"],
])("in %s the month of the grid is called %s", (tag, name) => {
  expect(gridDateFormat(tag, { month: "long", year: "numeric" }).format(new Date(2026, 0, 1))).toBe(name);
});
