import { startDeadline } from "../deadline";
import { lazyWorker } from "../worker/lazyWorker";
import type { Drawing } from "./drawing";
import type { ImageFormat, ImageStep } from "./manipulateWorker";
import { MAX_DRAWN_PIXELS, measureImage, type PixelSize } from "./measureMedia";

export type { ImageFormat, ImageStep };

const DEADLINE_MS = 30_000;

const worker = lazyWorker(
  () => new Worker(new URL("./manipulateWorker.ts", import.meta.url), { type: "module" }),
);

/** Turns, mirrors, crops and scales an upright picture in a worker, and draws on the result. Rejects one that can't be drawn. */
export async function manipulateImage(
  picture: Blob,
  steps: readonly ImageStep[],
  format: ImageFormat,
  drawing?: Drawing,
): Promise<PixelSize & { content: Blob }> {
  const { width, height } = await measureImage(picture);
  if (width * height === 0 || width * height > MAX_DRAWN_PIXELS)
    throw new Error("the picture can't be drawn");
  return worker
    .call<PixelSize & { content: Blob }>(["manipulate"], [picture, steps, format, drawing])
    .finally(startDeadline(worker.stop, DEADLINE_MS));
}

/** The drawing alone, as a transparent PNG of its size. */
export const paintedDrawing = (drawing: Drawing): Promise<Blob> => worker.call(["paint"], [drawing]);
