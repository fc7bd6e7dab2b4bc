/** A day of the device's own calendar. */
export interface LocalDay {
  year: number;
  /** 0 for January. */
  month: number;
  day: number;
}

export function localDay(instant: number | Date): LocalDay {
  const date = new Date(instant);
  return { year: date.getFullYear(), month: date.getMonth(), day: date.getDate() };
}

/** Noon is on its day whatever the clocks do; a midnight may be skipped. */
export const noonOf = ({ year, month, day }: LocalDay): Date => new Date(year, month, day, 12);

/** From the day's midnight to the next one: 23 or 25 hours when the clocks change. */
export function localDayRange({ year, month, day }: LocalDay): { startInstant: number; endInstant: number } {
  return {
    startInstant: new Date(year, month, day).getTime(),
    endInstant: new Date(year, month, day + 1).getTime(),
  };
}

/** Every day of the month that holds the given one. */
export function monthDays({ year, month }: LocalDay): LocalDay[] {
  const length = new Date(year, month + 1, 0).getDate();
  return Array.from({ length }, (_, index) => ({ year, month, day: index + 1 }));
}

/** The first day of the month that lies `delta` months away. */
export function shiftMonth({ year, month }: LocalDay, delta: number): LocalDay {
  return localDay(new Date(year, month + delta, 1));
}

export function sameDay(a: LocalDay | null | undefined, b: LocalDay): boolean {
  return a?.year === b.year && a.month === b.month && a.day === b.day;
}
