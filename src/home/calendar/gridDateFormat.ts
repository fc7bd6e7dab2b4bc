import { dateTimeFormat } from "@/message/dateTimeFormat";

/** They have the months of the grid, and some count the years in their own way. */
const SAME_MONTHS = /^(gregory|iso8601|buddhist|japanese|roc)$/;

/** Names a day or month of the grid, also in a language whose own calendar has other months. */
export function gridDateFormat(tag: string, options: Intl.DateTimeFormatOptions): Intl.DateTimeFormat {
  const own = dateTimeFormat(tag, options);
  const fits = SAME_MONTHS.test(own.resolvedOptions().calendar);
  return fits ? own : dateTimeFormat(tag, { ...options, calendar: "gregory" });
}
