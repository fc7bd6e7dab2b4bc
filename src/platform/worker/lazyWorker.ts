import { CodeUnavailableError } from "../lazyCode";
import { type Caller, createCaller } from "./rpc";

export class WorkerStoppedError extends Error {
  override name = "WorkerStoppedError";
  constructor() {
    super("the worker has stopped");
  }
}

export interface LazyWorker {
  call: Caller["call"];
  /** Ends the worker and fails the waiting calls. The next call starts a new one. */
  stop(): void;
}

const running = new Set<() => void>();
let endedForGood = false;

/** A worker that starts with its first call, and again after it has failed. `onStart` may listen for notices. */
export function lazyWorker(create: () => Worker, onStart?: (caller: Caller) => void): LazyWorker {
  let live: { caller: Caller; stop(): void } | null = null;

  function start() {
    const worker = create();
    const caller = createCaller(worker);
    const end = (reason: Error) => {
      if (!running.delete(stop)) return;
      live = null;
      worker.terminate();
      caller.end(reason);
    };
    const stop = () => end(new WorkerStoppedError());
    // Only what fails inside a running worker has an error to show; a plain event means that its file never came.
    worker.addEventListener("error", (event) =>
      event instanceof ErrorEvent ? stop() : end(new CodeUnavailableError(event)),
    );
    running.add(stop);
    onStart?.(caller);
    return { caller, stop };
  }

  return {
    async call(path, args, kinds) {
      if (endedForGood) throw new WorkerStoppedError();
      live ??= start();
      return live.caller.call(path, args, kinds);
    },
    stop: () => live?.stop(),
  };
}

/** For a page that lets go of the notebook: from here on the files are another page's. */
export function endLazyWorkers(): void {
  endedForGood = true;
  for (const stop of [...running]) stop();
}
