/*
 * Renders the benchmark's figures as two cards made of label and value rows. Both cards receive
 * finished data through their props and hold no state, so they show what the caller last read and
 * nothing newer. Timings pass through one formatter that turns null into a dash, which keeps "not
 * measured" apart from a measured zero.
 */
import { Text } from "@/design/Text";
import styles from "./Benchmark.module.css";
import type { DurationSummary } from "./durations";
import type { TimelineBenchmarkMetrics } from "./metrics";

const MISSING = "—";

/**
 * Null gives the dash, whereas zero stays a figure: 0 becomes "0.0 ms" and 12.34 becomes "12.3
 * ms".
 */
const ms = (value: number | null) => (value === null ? MISSING : `${value.toFixed(1)} ms`);

/**
 * The label is also part of the test id, so the row "Seed" is found as "metric Seed", and
 * rewording a label changes that id too.
 */
function Metric({ label, value }: { label: string; value: string | number }) {
  return (
    <div className={styles.metric} data-testid={`metric ${label}`}>
      <Text variant="excerpt" color="textSecondary" selectable>
        {label}
      </Text>
      <Text variant="excerpt" align="end" selectable>
        {value}
      </Text>
    </div>
  );
}

export function Observations({ metrics }: { metrics: TimelineBenchmarkMetrics }) {
  // Integrity is null until a check has published its result. The row then reads HOLD, just as
  // after a failed check, and the dataset count falls back to the dash because the optional chain
  // stops before toLocaleString.
  const { integrity } = metrics;
  return (
    <section className={styles.card}>
      <Text as="h3" variant="headline">
        Automated observations
      </Text>
      <Metric label="Build type" value="development" />
      <Metric label="Platform" value="android" />
      <Metric label="Seed" value={ms(metrics.seedDurationMs)} />
      <Metric label="Integrity" value={integrity?.pass ? "PASS" : "HOLD"} />
      <Metric label="Dataset count" value={integrity?.total.toLocaleString() ?? MISSING} />
      <Metric label="Initial query" value={ms(metrics.initialQueryMs)} />
      <Metric label="Initial rows" value={metrics.initialCount ?? MISSING} />
      <Metric label="List load" value={ms(metrics.listLoadMs)} />
      <Metric label="Route → list" value={ms(metrics.routeToListMs)} />
      <Metric label="Older pages" value={metrics.olderPages} />
      <Metric label="Newer pages" value={metrics.newerPages} />
      <Metric label="Last page query" value={ms(metrics.lastPageQueryMs)} />
      <Metric label="Observed messages" value={metrics.observedMessages.toLocaleString()} />
      <Metric label="Observed duplicates" value={metrics.observedDuplicates} />
      <Metric label="Observed gaps" value={metrics.observedGaps} />
    </section>
  );
}

/**
 * The metric name serves as React key, so no two summaries may share one; summarizeDurations
 * ensures this by grouping on the name.
 */
export function Durations({ summaries }: { summaries: DurationSummary[] }) {
  return (
    <section className={styles.card}>
      <Text as="h3" variant="headline">
        App durations
      </Text>
      <Text as="p" variant="footnote" color="textSecondary">
        Recorded in this process: last · median · max (count). Cold launch needs a fresh process; native
        start-up time before the script runs is not included.
      </Text>
      {summaries.map(({ metric, lastMs, medianMs, maxMs, count }) => (
        <Metric
          key={metric}
          label={metric}
          value={`${ms(lastMs)} · ${ms(medianMs)} · ${ms(maxMs)} (${count})`}
        />
      ))}
      {summaries.length === 0 && <Metric label="No durations yet" value={MISSING} />}
    </section>
  );
}
