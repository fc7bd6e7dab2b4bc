import { systemTimers } from "../timers";
import { lazyWorker } from "../worker/lazyWorker";
import type { Resize } from "./resizeWorker";

export type { Resize };

const DEADLINE_MS = 30_000;

const worker = lazyWorker(
  () => new Worker(new URL("./resizeWorker.ts", import.meta.url), { type: "module" }),
);

/** An upright copy, made in a worker. The caller has checked the number of pixels. */
export function resizeToJpeg(picture: Blob, resize: Resize, quality: number): Promise<Blob> {
  const cancelDeadline = systemTimers.after(DEADLINE_MS, worker.stop);
  return worker.call<Blob>(["resizeToJpeg"], [picture, resize, quality]).finally(cancelDeadline);
}
