import { DATA_WORKER_LOCK } from "./locks";
import { type Caller, createCaller } from "./rpc";

export class DataWorkerStoppedError extends Error {
  override name = "DataWorkerStoppedError";
  constructor() {
    super("the data worker has stopped");
  }
}

/** The page's connection to the worker that owns the files. */
export interface DataWorker extends Caller {
  /** Has the worker take the private files. Only the owner of the notebook may call it. */
  takeFiles(): Promise<void>;
  /** Resolves if the worker ends in any other way than by `stop`. */
  died: Promise<void>;
  /** Ends the worker at once. What it has answered is on the disk; an unfinished command is undone. */
  stop(): void;
}

let running: DataWorker | null = null;

export function connectDataWorker(worker: Worker): DataWorker {
  const caller = createCaller(worker);
  let stopped = false;
  let reportDeath = () => {};
  const died = new Promise<void>((resolve) => {
    reportDeath = resolve;
  });
  const stop = () => {
    stopped = true;
    worker.terminate();
    caller.end(new DataWorkerStoppedError());
  };
  const noticeDeath = () => {
    if (stopped) return;
    // First, so that the page notes what was on its way before it takes that for failed: it may be in the database.
    reportDeath();
    stop();
  };
  worker.addEventListener("error", noticeDeath);
  running = {
    ...caller,
    died,
    stop,
    async takeFiles() {
      await caller.call(["takeFiles"]);
      // No event reports a worker that the browser has ended, but its lock comes free.
      void navigator.locks.request(DATA_WORKER_LOCK, noticeDeath);
    },
  };
  return running;
}

/** The worker of this page. */
export function dataWorker(): DataWorker {
  if (!running) throw new DataWorkerStoppedError();
  return running;
}
