import { files } from "@/platform/storage/files";
import { systemTimers } from "@/platform/timers";
import { diagnosticsUnlocked } from "./access";

const FILE_NAME = "perf-tx.log";
const MAX_PENDING_LINES = 300;
const FLUSH_DELAY_MS = 300;
const SIZE_LIMIT_BYTES = 262_144;

const pending: string[] = [];
let flushScheduled = false;

async function flush(): Promise<void> {
  flushScheduled = false;
  try {
    const isFull = files.documents.size(FILE_NAME) >= SIZE_LIMIT_BYTES;
    const text = `${pending.splice(0).join("\n")}\n`;
    await (isFull ? files.documents.replace(FILE_NAME, text) : files.documents.append(FILE_NAME, text));
  } catch {
    // Timings are never worth an error, and reporting one would come back here.
  }
}

/** Offers a formatted line to the log, which keeps it only while diagnostics are unlocked. */
export function appendTransitionLine(line: string): void {
  if (!diagnosticsUnlocked()) return;
  pending.push(line);
  if (pending.length > MAX_PENDING_LINES) pending.shift();
  if (flushScheduled) return;
  flushScheduled = true;
  systemTimers.after(FLUSH_DELAY_MS, flush);
}

/** The log's address; null while there is no log. */
export function transitionLogUri(): string | null {
  return files.documents.exists(FILE_NAME) ? files.documents.uri(FILE_NAME) : null;
}
