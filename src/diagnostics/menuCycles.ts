/*
 * Replays a geometry trace and judges, for each opening of a message's menu, whether the bubble,
 * the viewport and the keyboard kept their places. One pass over the records holds at most one
 * running cycle: an opening begins it, later events are folded into it, and its end turns it into
 * a verdict. The viewport's height is followed outside the cycles too, so that an opening knows
 * the height it started from. Records must come oldest first.
 */
import type { GeometryTraceRecord } from "./geometryTrace";

/** A bubble's travel, or a change of the viewport or the keyboard, of at most this counts as none. */
export const CYCLE_TOLERANCE = 0.5;

/** What stayed in its place from the opening of a message's menu to the frame after its closing. */
export interface MenuCycle {
  /** From 1. */
  cycle: number;
  openY: number | null;
  closeY: number | null;
  settledY: number | null;
  /**
   * The largest distance from openY among the samples, the closing and the settling. Null without
   * an opening position, or when neither closing nor settling gave one.
   */
  maxDeltaY: number | null;
  viewportBefore: number | null;
  viewportAfter: number | null;
  viewportResizes: number;
  keyboardChanges: number;
  pass: boolean;
}

/**
 * The verdict's fields wait until the end. Here travel holds the largest distance sampled so far.
 */
interface RunningCycle extends Omit<MenuCycle, "maxDeltaY" | "viewportAfter" | "pass"> {
  closed: boolean;
  keyboardBefore: number | null;
  travel: number;
}

const numberOf = (value: unknown) => (typeof value === "number" ? value : null);

/**
 * An unknown side is no difference, so a missing measurement alone never counts as a change.
 * Exactly 0.5 isn't one either.
 */
const differ = (a: number | null, b: number | null) =>
  a !== null && b !== null && Math.abs(a - b) > CYCLE_TOLERANCE;

function begin(cycle: number, { values }: GeometryTraceRecord, viewport: number | null): RunningCycle {
  return {
    cycle,
    openY: null,
    closeY: null,
    settledY: null,
    viewportBefore: viewport ?? numberOf(values.viewport),
    viewportResizes: 0,
    keyboardChanges: 0,
    closed: false,
    keyboardBefore: numberOf(values.keyboard),
    travel: 0,
  };
}

function follow(running: RunningCycle, { event, values }: GeometryTraceRecord): void {
  const y = numberOf(values.windowY);
  switch (event) {
    case "bubble_open":
      // The first known position stays the reference, even if another bubble_open follows.
      running.openY ??= y;
      break;
    case "bubble_sample":
      if (running.openY !== null && y !== null) {
        running.travel = Math.max(running.travel, Math.abs(y - running.openY));
      }
      break;
    case "bubble_close":
      running.closeY = y;
      break;
    case "bubble_settled":
      running.settledY = y;
      break;
    case "menu_close":
      running.closed = true;
      break;
    case "keyboard_will_show":
    case "keyboard_did_show":
    case "keyboard_will_hide":
    case "keyboard_did_hide":
    case "keyboard_will_change_frame":
      // The height is compared with the one at the opening, not with the last event's. Once the
      // menu has closed, the keyboard may move freely.
      if (!running.closed && differ(running.keyboardBefore, numberOf(values.height)))
        running.keyboardChanges++;
  }
}

function judge(running: RunningCycle, viewportAfter: number | null): MenuCycle {
  const { closed, keyboardBefore: _, travel, ...measured } = running;
  const { openY, closeY, settledY } = measured;
  const ends = [closeY, settledY].filter((y) => y !== null);
  const maxDeltaY =
    openY === null || ends.length === 0 ? null : Math.max(travel, ...ends.map((y) => Math.abs(y - openY)));
  // A cycle cut off by the next opening or the end of the records has no settledY and fails. So
  // does one that settles before its menu_close.
  const pass =
    closed &&
    settledY !== null &&
    maxDeltaY !== null &&
    maxDeltaY <= CYCLE_TOLERANCE &&
    !differ(measured.viewportBefore, viewportAfter) &&
    measured.viewportResizes === 0 &&
    measured.keyboardChanges === 0;
  return { ...measured, maxDeltaY, viewportAfter, pass };
}

/** One verdict for each "menu_open". A cycle ends with its settled bubble, the next opening or the records. */
export function summarizeMenuCycles(records: readonly GeometryTraceRecord[]): MenuCycle[] {
  const cycles: MenuCycle[] = [];
  let running: RunningCycle | null = null;
  let viewport: number | null = null;
  for (const record of records) {
    if (record.event === "menu_open") {
      if (running) cycles.push(judge(running, viewport));
      running = begin(cycles.length + 1, record, viewport);
    } else if (record.event === "viewport_layout") {
      const height = numberOf(record.values.height);
      // Each layout is compared with the one before it. Steps from 700 to 700.4 to 700.8 count no
      // resize, but the verdict compares 700 with 700.8 and fails.
      if (running && differ(viewport, height)) running.viewportResizes++;
      viewport = height ?? viewport;
    } else if (running) {
      follow(running, record);
      if (record.event !== "bubble_settled") continue;
      cycles.push(judge(running, viewport));
      running = null;
    }
  }
  return running ? [...cycles, judge(running, viewport)] : cycles;
}
