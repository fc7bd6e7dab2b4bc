/*
 * Hands a text to the calendar as the notes of a new event and reports how that ended as a plain
 * outcome. The adapter is asked first whether it is available, and its calendar is loaded only
 * then.
 */
import { snapOffset } from "@/domain";
import { supportsNativeSystemCapability } from "@/platform/build";
import { createCalendarEvent } from "@/platform/calendar";

export const CALENDAR_NOTES_LIMIT = 4000;

export type CalendarEventOutcome =
  "saved" | "canceled" | "handed-off" | "downloaded" | "failed" | "unsupported";

export interface CalendarAdapter {
  available(): boolean;
  load(): Promise<{ createCalendarEvent(event: { notes?: string }): Promise<CalendarEventOutcome> }>;
}

export function calendarNewEventAvailable(): boolean {
  return supportsNativeSystemCapability("calendar-new-event");
}

const systemCalendar: CalendarAdapter = {
  available: calendarNewEventAvailable,
  load: async () => ({ createCalendarEvent }),
};

/** Offers the calendar a new event with the text as its notes. Call it inside the press; it never rejects. */
export async function createSystemCalendarEvent(
  text: string | null | undefined,
  adapter = systemCalendar,
): Promise<CalendarEventOutcome> {
  try {
    if (!adapter.available()) return "unsupported";
    const calendar = await adapter.load();
    const whole = (text ?? "").trim();
    // Null or blank text ends up empty here, and the event then carries no notes field at all.
    const notes = whole.slice(0, snapOffset(whole, CALENDAR_NOTES_LIMIT, "down"));
    // Without the await, a rejection would pass by the catch and reach the caller.
    return await calendar.createCalendarEvent(notes ? { notes } : {});
  } catch {
    return "failed";
  }
}
