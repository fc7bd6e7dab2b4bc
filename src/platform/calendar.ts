import { calendarEventText } from "./calendarFile";
import { shareFile } from "./share";

/** Never "saved": a page doesn't learn what the calendar did with the file. */
export type CalendarOutcome = "handed-off" | "downloaded" | "canceled" | "failed";

/** Hands a new event to the person's calendar as an .ics file, shared or downloaded. Call it inside the press. */
export async function createCalendarEvent(event: { notes?: string }): Promise<CalendarOutcome> {
  const text = calendarEventText({ id: crypto.randomUUID(), now: Date.now(), notes: event.notes });
  const outcome = await shareFile(new File([text], "event.ics", { type: "text/calendar" }));
  if (outcome === "shared") return "handed-off";
  return outcome === "dismissed" ? "canceled" : outcome;
}
