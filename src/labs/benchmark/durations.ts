import type { DiagnosticRecord } from "@/domain";

export interface DurationSummary {
  metric: string;
  count: number;
  lastMs: number;
  /** The lower of two middle values. */
  medianMs: number;
  maxMs: number;
}

/** One summary for each metric, in the order of their first records. */
export function summarizeDurations(records: readonly DiagnosticRecord[]): DurationSummary[] {
  const byMetric = new Map<string, number[]>();
  for (const record of records) {
    if (record.kind === "duration")
      byMetric.set(record.metric, [...(byMetric.get(record.metric) ?? []), record.ms]);
  }
  return [...byMetric].map(([metric, values]) => ({
    metric,
    count: values.length,
    lastMs: values.at(-1) as number,
    medianMs: values.toSorted((a, b) => a - b)[Math.floor((values.length - 1) / 2)] as number,
    maxMs: Math.max(...values),
  }));
}
