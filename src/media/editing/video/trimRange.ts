/*
 * Does the sums behind trimming: limits of a range, places on the bar, times of frames, and texts.
 * The functions keep no state and return new values, with times in whole milliseconds unless
 * noted. Dragging and stepping both go through `moveHandle`, which holds a range within its
 * limits, while `validTrimRange` and `canSave` judge a range without changing it.
 */
import { clamp } from "@/lib/clamp";
import type { TrimRange } from "@/platform/video/protocol";

export type { TrimRange };
export type TrimHandle = "start" | "end";

export const MIN_TRIM_MS = 1000;
export const STEP_MS = 100;
const MAX_FRAMES = 12;
/**
 * Must stay below `PREVIEW_RESTARTS_MS`. With an end at 5000 the preview pauses from 4970 on, and
 * playing again starts over from 4950 on, so a preview that has just stopped at the end doesn't
 * stop again at once.
 */
const PREVIEW_STOPS_MS = 30;
const PREVIEW_RESTARTS_MS = 50;

/** A second, or the whole of a shorter video. */
export const minTrimMs = (durationMs: number): number => clamp(Math.floor(durationMs), 0, MIN_TRIM_MS);

export const fullRange = (durationMs: number): TrimRange => ({
  startMs: 0,
  endMs: Math.max(0, Math.round(durationMs)),
});

/**
 * Exactly a second is not enough, since neither handle could move.
 */
export const canTrim = (durationMs: number): boolean =>
  Number.isFinite(durationMs) && durationMs > MIN_TRIM_MS;

export const rangeLengthMs = ({ startMs, endMs }: TrimRange): number => Math.max(0, endMs - startMs);

export const handleTime = (range: TrimRange, handle: TrimHandle): number => range[`${handle}Ms`];

export const isCut = ({ startMs, endMs }: TrimRange, durationMs: number): boolean =>
  startMs > 0 || endMs < Math.round(durationMs);

export function validTrimRange(startMs: number, endMs: number, durationMs: number): boolean {
  // A video shorter than a second has to be kept whole. NaN in a time fails the comparisons.
  const longEnough = endMs - startMs >= Math.min(MIN_TRIM_MS, durationMs);
  return Number.isFinite(durationMs) && startMs >= 0 && endMs <= durationMs && longEnough;
}

/**
 * Rounds the duration as `fullRange` does; otherwise the full range of a video of 9999.6 ms would
 * end at 10 000, beyond its duration.
 */
export const canSave = (range: TrimRange, durationMs: number): boolean =>
  canTrim(durationMs) &&
  isCut(range, durationMs) &&
  validTrimRange(range.startMs, range.endMs, Math.round(durationMs));

/** A handle stops at the video's ends, and the shortest cut before the other handle. */
export function moveHandle(range: TrimRange, handle: TrimHandle, targetMs: number, durationMs: number) {
  const whole = fullRange(durationMs).endMs;
  const shortest = minTrimMs(whole);
  // A target that is no finite number keeps the handle where it is.
  const target = Number.isFinite(targetMs) ? Math.round(targetMs) : handleTime(range, handle);
  return handle === "start"
    ? { ...range, startMs: clamp(target, 0, Math.max(0, range.endMs - shortest)) }
    : { ...range, endMs: clamp(target, range.startMs + shortest, whole) };
}

/** `range` is that of the moment the finger came down, and `dx` its whole way since. */
export function dragHandle(
  range: TrimRange,
  handle: TrimHandle,
  dx: number,
  barWidth: number,
  durationMs: number,
) {
  // Without a width the division would give no usable time. Otherwise -75 of 300 pixels in 10 000
  // ms is -2500 ms, which takes an end at 10 000 to 7500.
  if (barWidth <= 0 || durationMs <= 0) return range;
  return moveHandle(range, handle, handleTime(range, handle) + (dx / barWidth) * durationMs, durationMs);
}

export const stepHandle = (range: TrimRange, handle: TrimHandle, steps: number, durationMs: number) =>
  moveHandle(range, handle, handleTime(range, handle) + steps * STEP_MS, durationMs);

export const msToX = (ms: number, barWidth: number, durationMs: number): number =>
  durationMs > 0 ? clamp(ms / durationMs, 0, 1) * barWidth : 0;

export const xToMs = (x: number, barWidth: number, durationMs: number): number =>
  barWidth > 0 ? Math.round(clamp(x / barWidth, 0, 1) * durationMs) : 0;

/**
 * A part of a frame counts as a whole one: a bar of 300 with frames of 40 takes 8.
 */
export const frameCount = (barWidth: number, frameWidth: number): number =>
  clamp(Math.ceil(barWidth / frameWidth), 0, MAX_FRAMES);

/** The middles of so many equal parts, in seconds. */
export const frameTimes = (durationMs: number, count: number): number[] =>
  Array.from({ length: count }, (_, index) => Math.round(((index + 0.5) / count) * durationMs) / 1000);

export const previewStartMs = ({ startMs, endMs }: TrimRange, positionMs: number): number =>
  positionMs >= startMs && positionMs < endMs - PREVIEW_RESTARTS_MS ? positionMs : startMs;

export const previewReachedEnd = ({ endMs }: TrimRange, positionMs: number): boolean =>
  positionMs >= endMs - PREVIEW_STOPS_MS;

/** What the kept part will weigh, about. */
export const estimatedBytes = (sizeBytes: number, range: TrimRange, durationMs: number): number =>
  durationMs > 0 ? Math.round((sizeBytes * rangeLengthMs(range)) / durationMs) : sizeBytes;

/** Minutes, seconds and tenths, cut and not rounded. */
export function formatTrimTime(ms: number): string {
  // Counting in whole tenths first keeps the parts in step: 59 999 ms are 599 tenths, hence 0:59.9
  // and not 0:60.0.
  const tenths = Number.isFinite(ms) ? Math.floor(Math.max(0, ms) / 100) : 0;
  const seconds = String(Math.floor((tenths % 600) / 10)).padStart(2, "0");
  return `${Math.floor(tenths / 600)}:${seconds}.${tenths % 10}`;
}
