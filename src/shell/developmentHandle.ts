import { renderCounts } from "@/diagnostics/performanceProbes";
import { monotonicNow } from "@/platform/idle";
import { type KeyValueStore, Storage } from "@/platform/storage/keyValue";
import type { DatabaseClient } from "@/repositories/client";

declare global {
  /** For the console, the whole flows and the benchmarks. Only in builds for development, once the database is open. */
  var orvelline: {
    db: DatabaseClient;
    Storage: KeyValueStore;
    /** Milliseconds from the navigation to the database's first answer. */
    openedAt: number;
    renderCounts: ReadonlyMap<string, number>;
  };
}

export function exposeForDevelopment(db: DatabaseClient): void {
  if (__DEVELOPMENT_BUILD__) globalThis.orvelline = { db, Storage, openedAt: monotonicNow(), renderCounts };
}
