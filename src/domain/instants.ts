const FARTHEST_INSTANT_MS = 8.64e15;

/** Whether a `Date` can hold the value. Formatting any other time throws, on every screen that shows it. */
export function isInstant(value: unknown): value is number {
  return typeof value === "number" && Math.abs(value) <= FARTHEST_INSTANT_MS;
}

/** Throws a `RangeError` for a time that no calendar can show. */
export function assertInstant(value: number): void {
  if (!isInstant(value)) throw new RangeError("Invalid time");
}
