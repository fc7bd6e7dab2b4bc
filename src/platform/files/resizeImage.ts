import { startDeadline } from "../deadline";
import { type LazyWorker, lazyWorker } from "../worker/lazyWorker";
import type { PixelSize } from "./measureMedia";

const DEADLINE_MS = 30_000;
/** Each draws one picture at a time, because a photo takes much memory until it is drawn. */
const WORKERS = 3;

const idle = Array.from({ length: WORKERS }, () =>
  lazyWorker(() => new Worker(new URL("./resizeWorker.ts", import.meta.url), { type: "module" })),
);
const waiting: ((worker: LazyWorker) => void)[] = [];

async function withWorker<Result>(work: (worker: LazyWorker) => Promise<Result>): Promise<Result> {
  const worker = idle.pop() ?? (await new Promise<LazyWorker>((resolve) => waiting.push(resolve)));
  try {
    return await work(worker);
  } finally {
    const next = waiting.shift();
    if (next) next(worker);
    else idle.push(worker);
  }
}

/** An upright copy, made in a worker. The caller has measured the picture and checked the number of its pixels. */
export function resizeToJpeg(
  picture: Blob,
  size: PixelSize,
  longSide: number,
  quality: number,
): Promise<Blob> {
  return withWorker((worker) =>
    worker
      .call<Blob>(["resizeToJpeg"], [picture, size, longSide, quality])
      .finally(startDeadline(worker.stop, DEADLINE_MS)),
  );
}
