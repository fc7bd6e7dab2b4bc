import { monotonicNow } from "@/platform/idle";
import { writeGeometryTraceLine } from "./diagnostics";

// Small numeric facts about the screen's geometry, kept in memory. Texts are dropped, so no note can get in.

export interface GeometryTraceRecord {
  /** Whole milliseconds of the monotonic clock. */
  t: number;
  event: string;
  values: Readonly<Record<string, number | boolean>>;
}

/** What caused a "keyboard_metrics" record. */
export const KEYBOARD_METRIC_REASON = {
  willShow: 1,
  didShow: 2,
  willHide: 3,
  didHide: 4,
  willChangeFrame: 5,
  appActive: 6,
  appBackground: 7,
} as const;

/** What caused a "spacer_state" record. */
export const SPACER_SAMPLE_REASON = {
  willShow: 1,
  reconciled: 2,
  willHide: 3,
  didHide: 4,
  watchdog: 5,
  resumeFast: 6,
  resumeLate: 7,
} as const;

const RING_SIZE = 600;
const VALUE_NAME = /^[A-Za-z][A-Za-z0-9_]{0,31}$/;

let enabled = false;
let records: readonly GeometryTraceRecord[] = [];
const listeners = new Set<() => void>();

function notifyListeners(): void {
  for (const listener of [...listeners]) listener();
}

export const isGeometryTraceEnabled = (): boolean => enabled;

/** Switching off keeps the records. */
export function setGeometryTraceEnabled(flag: boolean): void {
  enabled = flag;
  notifyListeners();
}

/** Oldest first. The list is never changed: every change makes a new one. */
export const geometryTraceRecords = (): readonly GeometryTraceRecord[] => records;

export function clearGeometryTrace(): void {
  records = [];
  notifyListeners();
}

/** Called after every record, every clearing and every use of the switch. */
export function subscribeGeometryTrace(listener: () => void): () => void {
  listeners.add(listener);
  return () => void listeners.delete(listener);
}

/** Keeps the booleans, and the finite numbers to a tenth, that stand under a plain name. */
export function sanitizeTraceValues(values: object): GeometryTraceRecord["values"] {
  const kept: Record<string, number | boolean> = {};
  for (const [name, value] of Object.entries(values)) {
    if (!VALUE_NAME.test(name)) continue;
    if (typeof value === "boolean") kept[name] = value;
    else if (Number.isFinite(value)) kept[name] = Math.round(value * 10) / 10;
  }
  return kept;
}

export function formatGeometryTraceRecord({ t, event, values }: GeometryTraceRecord): string {
  const pairs = Object.entries(values).map(([name, value]) => `${name}=${value}`);
  return ["[geometry]", t, event, ...pairs].join(" ");
}

/** Does nothing while the trace is off. Ask `isGeometryTraceEnabled` before gathering costly values. */
export function traceGeometry(event: string, values: object = {}): void {
  if (!enabled) return;
  const record = { t: Math.round(monotonicNow()), event, values: sanitizeTraceValues(values) };
  records = [...records.slice(1 - RING_SIZE), record];
  writeGeometryTraceLine(formatGeometryTraceRecord(record));
  notifyListeners();
}
