import { appState } from "@/platform/appState";

const formatters = new Map<string, Intl.DateTimeFormat>();
let followsAppState = false;

/** A formatter keeps the time zone of its creation, and the device may have changed it in the background. */
function forgetFormattersOnReturn(): void {
  followsAppState = true;
  try {
    appState.subscribe(() => {
      if (appState.getSnapshot() === "active") formatters.clear();
    });
  } catch {
    // Dates are still formatted, by formatters that are never renewed.
  }
}

/** The shared formatter for a language and options; without a tag, for the device's own locale. */
export function dateTimeFormat(
  tag: string | undefined,
  options: Intl.DateTimeFormatOptions,
): Intl.DateTimeFormat {
  if (!followsAppState) forgetFormattersOnReturn();
  // It may also change while the app is in view.
  const key = `${tag ?? ""}|${new Date().getTimezoneOffset()}|${JSON.stringify(options)}`;
  let formatter = formatters.get(key);
  if (!formatter) {
    formatter = new Intl.DateTimeFormat(tag || undefined, options);
    formatters.set(key, formatter);
  }
  return formatter;
}

const DAY = { month: "short", day: "numeric" } as const;
const DAY_OF_ANOTHER_YEAR = { year: "numeric", month: "numeric", day: "numeric" } as const;

/** Month and day. Another year than that of `now` is named, in figures: with words, little room would be left beside it. */
export function shortDate(time: number, now: number): Intl.DateTimeFormatOptions {
  return new Date(time).getFullYear() === new Date(now).getFullYear() ? DAY : DAY_OF_ANOTHER_YEAR;
}
