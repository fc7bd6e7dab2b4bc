import {
  combineDiagnosticsSinks,
  createDiagnostics,
  createMemoryDiagnosticsSink,
  type DiagnosticRecord,
  type DiagnosticsSink,
  formatDiagnosticRecord,
} from "@/domain";
import { monotonicNow } from "@/platform/idle";
import { appendTransitionLine } from "./transitionLog";

const consoleSink: DiagnosticsSink = {
  record(record) {
    if (record.kind === "event") {
      console.warn(formatDiagnosticRecord(record));
    } else if (record.metric.startsWith("tx_")) {
      const line = formatDiagnosticRecord(record);
      console.info(line);
      appendTransitionLine(line);
    }
  },
};

/** The last 200 records of this page and its data worker. */
export const diagnosticsRecorder = createMemoryDiagnosticsSink();

const pageSink = combineDiagnosticsSinks(consoleSink, diagnosticsRecorder);

export const diagnostics = createDiagnostics(pageSink, monotonicNow);

/** Hands a record that the data worker made to the page's sinks. */
export function recordFromWorker(record: DiagnosticRecord): void {
  pageSink.record(record);
}

export function writeGeometryTraceLine(line: string): void {
  console.info(line);
}
