/*
 * Drives the benchmark by hand: one button fills and checks the dataset, others open the
 * conversation at its end or its middle, and the rest check again or reread the figures. The
 * results live in the metrics module and in the diagnostics recorder, neither of which notifies
 * this screen, so it keeps snapshots in state and replaces them on request. Opening stays locked
 * until the snapshot holds a passed integrity check, which makes preparation the first step.
 */
import { useState } from "react";
import { conversationHref } from "@/conversation/shared/conversationHref";
import { ActivityIndicator } from "@/design/controls/ActivityIndicator";
import { Pressable } from "@/design/Pressable";
import { Text } from "@/design/Text";
import { diagnosticsRecorder } from "@/diagnostics/diagnostics";
import { markConversationOpenRequested } from "@/diagnostics/performanceProbes";
import type { DatabaseClient } from "@/repositories/client";
import { useRouter } from "@/shell/navigation/navigation";
import { errorName } from "../errorName";
import styles from "./Benchmark.module.css";
import { prepareTimelineBenchmark, verifyTimelineBenchmarkDataset } from "./dataset";
import { summarizeDurations } from "./durations";
import { TIMELINE_BENCHMARK_CONVERSATION_ID, TIMELINE_BENCHMARK_MIDDLE_MESSAGE_ID } from "./fixture";
import { getTimelineBenchmarkMetrics } from "./metrics";
import { Durations, Observations } from "./Observations";

/**
 * The label is taken out to become the child, and whatever remains, disabled and onPress, is
 * handed on to Pressable.
 */
function BenchmarkButton({ label, ...press }: { label: string; disabled?: boolean; onPress(): void }) {
  return (
    <Pressable {...press} className={styles.button}>
      {label}
    </Pressable>
  );
}

const readDurations = () => summarizeDurations(diagnosticsRecorder.records());

/** Prepares, checks and opens the long conversation. It shows the figures as they were when last asked for. */
export function TimelineBenchmarkScreen({ database }: { database: DatabaseClient }) {
  const router = useRouter();
  // The getter itself is passed, not its result, so React calls it for the first render only.
  // Figures published earlier in the same process therefore show up when the screen is mounted
  // again.
  const [metrics, setMetrics] = useState(getTimelineBenchmarkMetrics);
  const [durations, setDurations] = useState(readDurations);
  // Starts from the last published progress. During a preparation the setter serves directly as
  // the progress callback; React ignores the second argument, the total count.
  const [progress, setProgress] = useState(metrics.seedProgress);
  const [preparing, setPreparing] = useState(false);
  const [checking, setChecking] = useState(false);
  const [failure, setFailure] = useState<string | null>(null);
  // True both when no check has run and when the last one failed. The button for the check is
  // locked by it as well, so after a failed check the way on is to prepare again.
  const unverified = !metrics.integrity?.pass;

  // The caller has already started the work, since the promise is an argument. This only follows
  // it: the matching busy flag goes up, the previous failure is cleared, and the outcome is put
  // into state.
  function run(setBusy: (busy: boolean) => void, work: Promise<unknown>) {
    setBusy(true);
    setFailure(null);
    // The first step handles success and failure alike, so the second one lowers the busy flag
    // however the work settles. After a failure the metrics snapshot stays as it was and only the
    // error's name is shown.
    void work
      .then(
        () => setMetrics(getTimelineBenchmarkMetrics()),
        (error: unknown) => setFailure(errorName(error)),
      )
      .then(() => setBusy(false));
  }

  // Without a target the link names just the conversation, which is the case of the latest
  // messages. The request is marked before the push, so that the mark precedes everything the
  // navigation sets off.
  function open(target?: string) {
    markConversationOpenRequested(TIMELINE_BENCHMARK_CONVERSATION_ID);
    router.push(conversationHref(TIMELINE_BENCHMARK_CONVERSATION_ID, target));
  }

  return (
    <div className={styles.list}>
      <Text as="h2" variant="title">
        Timeline benchmark
      </Text>
      <Text as="p" variant="callout" color="textSecondary">
        Uses an isolated SQLite file. No benchmark message is written to the production database.
      </Text>
      <BenchmarkButton
        label={
          preparing ? `Preparing ${progress.toLocaleString()} / 10,000` : "Prepare / verify 10,000 messages"
        }
        disabled={preparing}
        onPress={() => run(setPreparing, prepareTimelineBenchmark(database, setProgress))}
      />
      {preparing && (
        <div className={styles.centred}>
          <ActivityIndicator label="Preparing" color="var(--color-accent)" />
        </div>
      )}
      <BenchmarkButton label="Open latest 50" disabled={unverified} onPress={() => open()} />
      <BenchmarkButton
        label="Open middle message window"
        disabled={unverified}
        onPress={() => open(TIMELINE_BENCHMARK_MIDDLE_MESSAGE_ID)}
      />
      <BenchmarkButton
        label="Go to Home for re-entry test"
        disabled={unverified}
        onPress={() => router.replace("/")}
      />
      <BenchmarkButton
        label={checking ? "Checking integrity…" : "Run duplicate / gap check"}
        disabled={unverified || checking}
        onPress={() => run(setChecking, verifyTimelineBenchmarkDataset(database.messages))}
      />
      <BenchmarkButton
        label="Refresh observations"
        onPress={() => {
          // Both snapshots are renewed here. A finished preparation or check renews the metrics
          // alone, so new durations appear only after this button or a new mount.
          setMetrics(getTimelineBenchmarkMetrics());
          setDurations(readDurations());
        }}
      />
      {failure && (
        <Text as="p" role="alert" color="danger">
          Benchmark failed safely: {failure}
        </Text>
      )}
      <Observations metrics={metrics} />
      <Durations summaries={durations} />
      <Text as="p" variant="footnote" color="textSecondary">
        Observe memory, processor load, blank areas, touch responsiveness, viewport jumps and the list's
        warnings on the physical device, and record them in the benchmark report. This screen does not infer
        native memory from the script's signals.
      </Text>
    </div>
  );
}
