import { systemTimers } from "../timers";
import { lazyWorker } from "../worker/lazyWorker";
import type { PixelSize } from "./measureMedia";

const DEADLINE_MS = 30_000;

const worker = lazyWorker(
  () => new Worker(new URL("./resizeWorker.ts", import.meta.url), { type: "module" }),
);

/** An upright copy, made in a worker. The caller has measured the picture and checked the number of its pixels. */
export function resizeToJpeg(
  picture: Blob,
  size: PixelSize,
  longSide: number,
  quality: number,
): Promise<Blob> {
  const cancelDeadline = systemTimers.after(DEADLINE_MS, worker.stop);
  return worker.call<Blob>(["resizeToJpeg"], [picture, size, longSide, quality]).finally(cancelDeadline);
}
