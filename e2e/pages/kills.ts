/*
 * Lets a test outside the browser open a data worker, run commands on it and stop it. `open` must
 * come before `run`, because the worker makes its replica there.
 */
import { connectDataWorker, DataWorkerStoppedError } from "@/platform/worker/dataWorker";
import type { CommandRecord } from "@/testing/commandRecords";
import type { Findings } from "./killsWorker";

const worker = connectDataWorker(
  new Worker(new URL("./killsWorker.ts", import.meta.url), { type: "module" }),
);

const pageUnderTest = {
  open: () => worker.call<Findings>(["open"]),
  /** Runs the commands one after the other, and has each answer noted outside the browser before it goes on. */
  async run(commands: CommandRecord[], firstNumber: number, interruptible: boolean) {
    try {
      for (const [offset, command] of commands.entries()) {
        await worker.call(["run"], [command, firstNumber + offset, interruptible]);
        await noteAnswered(firstNumber + offset);
      }
    } catch (error) {
      // Being stopped in mid-command is expected and ends the run quietly; other errors reach the
      // caller.
      if (!(error instanceof DataWorkerStoppedError)) throw error;
    }
  },
  terminate: worker.stop,
};

declare global {
  var killable: typeof pageUnderTest;
  function noteAnswered(commandNumber: number): Promise<void>;
}

globalThis.killable = pageUnderTest;
