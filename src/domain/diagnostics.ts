/** What may be known about an event. Only numbers and truth values, so that no record can carry a person's words. */
export type DiagnosticMeta = Readonly<Record<string, number | boolean>>;

/** Facts as a caller lists them; whatever isn't fit for `DiagnosticMeta` is dropped. */
export type DiagnosticFacts = Readonly<Record<string, unknown>>;

export type DiagnosticRecord =
  | { kind: "event"; code: string; errorName?: string; meta?: DiagnosticMeta }
  | { kind: "duration"; metric: string; ms: number; meta?: DiagnosticMeta };

export interface DiagnosticsSink {
  record(record: DiagnosticRecord): void;
}

export interface MemoryDiagnosticsSink extends DiagnosticsSink {
  /** The held records, oldest first. */
  records(): readonly DiagnosticRecord[];
  clear(): void;
}

/** The only logging channel. Codes and metrics are fixed identifiers; no operation fails towards its caller. */
export interface Diagnostics {
  /** Of the error only its kind is kept, never its message. */
  report(code: string, error?: unknown, meta?: DiagnosticFacts): void;
  /** A duration that is negative or not finite is dropped. */
  duration(metric: string, ms: number, meta?: DiagnosticFacts): void;
  /** Every call of the returned function records and returns the time since this call. */
  startTimer(metric: string): (meta?: DiagnosticFacts) => number;
}

const NAME_PATTERN = /^[A-Za-z][A-Za-z0-9_]{0,63}$/;

/** The kind of a thrown value, as a word that is safe to log. */
export function safeErrorName(error: unknown): string {
  if (!(error instanceof Error)) return "NonError";
  return typeof error.name === "string" && NAME_PATTERN.test(error.name) ? error.name : "Error";
}

function isSafeFact(fact: [string, unknown]): fact is [string, number | boolean] {
  const [key, value] = fact;
  return NAME_PATTERN.test(key) && (typeof value === "boolean" || Number.isFinite(value));
}

function sanitizeMeta(facts: DiagnosticFacts | undefined): { meta?: DiagnosticMeta } {
  const kept = facts ? Object.entries(facts).filter(isSafeFact) : [];
  return kept.length > 0 ? { meta: Object.fromEntries(kept) } : {};
}

function deliver(sink: DiagnosticsSink, record: DiagnosticRecord): void {
  try {
    sink.record(record);
  } catch {
    // Logging must never change what its caller does next.
  }
}

export function createDiagnostics(sink: DiagnosticsSink, clock: () => number): Diagnostics {
  const duration: Diagnostics["duration"] = (metric, ms, meta) => {
    if (Number.isFinite(ms) && ms >= 0)
      deliver(sink, { kind: "duration", metric, ms, ...sanitizeMeta(meta) });
  };
  return {
    report(code, error, meta) {
      const named = error === undefined ? {} : { errorName: safeErrorName(error) };
      deliver(sink, { kind: "event", code, ...named, ...sanitizeMeta(meta) });
    },
    duration,
    startTimer(metric) {
      const startedAt = clock();
      return (meta) => {
        const ms = clock() - startedAt;
        duration(metric, ms, meta);
        return ms;
      };
    },
  };
}

export const noopDiagnostics: Diagnostics = createDiagnostics({ record() {} }, () => 0);

/** The record as one line, such as "orvelline perf search_query_ms ms=12.3 results=4". */
export function formatDiagnosticRecord(record: DiagnosticRecord): string {
  const head =
    record.kind === "event"
      ? ["event", record.code, ...(record.errorName ? [`error=${record.errorName}`] : [])]
      : ["perf", record.metric, `ms=${Math.round(record.ms * 10) / 10}`];
  const facts = Object.entries(record.meta ?? {}).map(([key, value]) => `${key}=${value}`);
  return ["orvelline", ...head, ...facts].join(" ");
}

/** Holds the newest `capacity` records. */
export function createMemoryDiagnosticsSink(capacity = 200): MemoryDiagnosticsSink {
  let held: DiagnosticRecord[] = [];
  return {
    record(record) {
      held.push(record);
      if (held.length > capacity) held = held.slice(held.length - capacity);
    },
    records: () => [...held],
    clear() {
      held = [];
    },
  };
}

/** Hands each record to every sink in order; one that fails is skipped. */
export function combineDiagnosticsSinks(...sinks: DiagnosticsSink[]): DiagnosticsSink {
  return {
    record(record) {
      for (const sink of sinks) deliver(sink, record);
    },
  };
}
