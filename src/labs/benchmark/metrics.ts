/*
 * Holds the benchmark's figures for the life of the process, in one record shared by the
 * preparation, the timed repository and the screen. Writers merge their part through publish, and
 * readers fetch the current record, since nobody is notified of changes.
 */
import { monotonicNow } from "@/platform/idle";

export interface TimelineBenchmarkIntegrity {
  /**
   * Distinct ids, foreign ones included, so it can be 10,000 even while a fixture message is
   * missing.
   */
  total: number;
  duplicates: number;
  gaps: number;
  unexpected: number;
  durationMs: number;
  pass: boolean;
}

/** What one visit to the benchmark's conversation measures, before it has measured anything. */
export const UNOBSERVED = {
  initialQueryMs: null as number | null,
  initialCount: null as number | null,
  listLoadMs: null as number | null,
  routeToListMs: null as number | null,
  olderPages: 0,
  newerPages: 0,
  lastPageQueryMs: null as number | null,
  observedMessages: 0,
  observedDuplicates: 0,
  observedGaps: 0,
};

export type TimelineBenchmarkMetrics = typeof UNOBSERVED & {
  seedDurationMs: number | null;
  seedProgress: number;
  integrity: TimelineBenchmarkIntegrity | null;
};

let metrics: TimelineBenchmarkMetrics = {
  seedDurationMs: null,
  seedProgress: 0,
  integrity: null,
  ...UNOBSERVED,
};

/** A new record after every change. */
export const getTimelineBenchmarkMetrics = () => metrics;

export function publish(changes: Partial<TimelineBenchmarkMetrics>): void {
  metrics = { ...metrics, ...changes };
}

/**
 * The start has to come from the same monotonic clock, or the difference means nothing.
 */
export function recordTimelineListLoad(listLoadMs: number, routeStartedAt: number): void {
  publish({ listLoadMs, routeToListMs: monotonicNow() - routeStartedAt });
}
