import { type SqlDriver, toSqlDriver } from "@/database";
import { loadEngine, openFilePool } from "@/database/filePool";
import { DOCUMENTS_URI, fileUri } from "@/platform/files/addresses";
import { openSyncFile } from "@/platform/files/privateFiles";
import { giveWay } from "@/platform/timers";
import { DATA_WORKER_LOCK, holdLock } from "@/platform/worker/locks";
import { serveCalls } from "@/platform/worker/rpc";
import { type CommandRecord, runCommand } from "@/testing/commandRecords";
import { findInconsistencies } from "@/testing/consistency";
import { openReplica } from "../kills/replica";

const PHASES = ["between transactions", "inside a transaction", "inside its commit"] as const;

export interface Findings {
  digest: string;
  inconsistencies: string[];
  /** What the worker before this one was doing when it ended. */
  killed: (typeof PHASES)[number];
}

let replica: Awaited<ReturnType<typeof openReplica>>;
let pauses = false;

function watched(driver: SqlDriver, notePhase: (phase: number) => void): SqlDriver {
  return {
    ...driver,
    async runAsync(sql, params) {
      // `terminate()` lets a running task end, and a whole command is one task: only a pause lets it in.
      if (pauses) await giveWay();
      if (sql === "COMMIT") notePhase(2);
      const result = await driver.runAsync(sql, params);
      notePhase(driver.isTransactionOpen() ? 1 : 0);
      return result;
    },
  };
}

serveCalls(self, {
  async open(): Promise<Findings> {
    await holdLock(DATA_WORKER_LOCK);
    const driver = toSqlDriver((await openFilePool(await loadEngine())).open("killed.db"));
    // One byte in a file of its own: unlike a message, it has left the process when the call returns.
    const phaseFile = await openSyncFile(fileUri(DOCUMENTS_URI, "phase"));
    const lastPhase = new Uint8Array(1);
    phaseFile.read(lastPhase, { at: 0 });
    const notePhase = (phase: number) => phaseFile.write(Uint8Array.of(phase), { at: 0 });
    notePhase(0);
    replica = await openReplica(watched(driver, notePhase));
    return {
      digest: await replica.digest(),
      inconsistencies: await findInconsistencies(driver),
      killed: PHASES[lastPhase[0] as 0 | 1 | 2],
    };
  },
  async run(command: CommandRecord, number: number, interruptible: boolean) {
    pauses = interruptible;
    replica.beginCommand(number);
    await runCommand(replica.db, command);
  },
});
