import { timelineBenchmarkEnabled } from "@/diagnostics/flags";
import { createSignal } from "@/lib/listen";
import { startDeadline } from "@/platform/deadline";
import { lazyWorker } from "@/platform/worker/lazyWorker";
import type { CopyJobs } from "./worker";

export type RunJob = <Name extends keyof CopyJobs>(
  name: Name,
  ...args: Parameters<CopyJobs[Name]>
) => ReturnType<CopyJobs[Name]>;

/** Tells how many files of a copy have come back, and how many there are. */
export const filesBack = createSignal<[done: number, total: number]>();

const worker = lazyWorker(
  () => new Worker(new URL("./worker.ts", import.meta.url), { type: "module" }),
  (caller) => caller.onNotice("progress", filesBack.emit),
);

// The worker knows only the notebook's files, which a restore into the benchmark's database would replace or remove.
const run = ((name, ...args) =>
  timelineBenchmarkEnabled
    ? Promise.reject(new Error("the benchmark's database has no copy"))
    : worker.call([name], args)) as RunJob;

let line: Promise<unknown> = Promise.resolve();

let waiting = 0;
let isSpareTime = false;

/**
 * Lends the worker to one piece of work at a time, so that no save meets another, or a restore. The worker
 * is ended afterwards, which gives back the memory that a whole notebook takes. Once `left` is aborted, every job of
 * the work fails, also the one that runs.
 */
export function withCopyWorker<Result>(
  work: (run: RunJob) => Promise<Result>,
  left?: AbortSignal,
): Promise<Result> {
  const runUnlessLeft = ((name, ...args) =>
    left?.aborted ? Promise.reject(left.reason) : run(name, ...args)) as RunJob;
  waiting += 1;
  if (isSpareTime) worker.stop();
  const result = line
    .then(() => {
      waiting -= 1;
      left?.addEventListener("abort", worker.stop);
      return work(runUnlessLeft);
    })
    .finally(() => {
      left?.removeEventListener("abort", worker.stop);
      worker.stop();
    });
  line = result.catch(() => {});
  return result;
}

/** For the last job of a work, if it can wait for another time: it fails as soon as other work wants the worker. */
export async function inSpareTime<Result>(job: () => Promise<Result>): Promise<Result> {
  if (waiting > 0) throw new Error("other work waits");
  isSpareTime = true;
  return job().finally(() => {
    isSpareTime = false;
  });
}

/** Ends the worker if a job on a stranger's files hasn't answered in time; that job then fails. */
export const withDeadline = <Result>(limitMs: number, job: Promise<Result>): Promise<Result> =>
  job.finally(startDeadline(worker.stop, limitMs));
