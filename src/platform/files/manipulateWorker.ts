/*
 * Draws pictures and drawings on canvases in a worker and encodes the result. `manipulate` folds
 * its steps into one size and one matrix, then draws the bitmap once through that matrix; `paint`
 * draws on an empty canvas. Both first check that a canvas gives back what was drawn, and both
 * take their canvas from `canvasFor`, which may be smaller than asked.
 */
import { serveCalls } from "../worker/rpc";
import { type Drawing, paintDrawing } from "./drawing";
import { requireDrawnPixels } from "./drawnPixels";

/** Each step works on the picture that the steps before it have made. Lengths are whole pixels. */
export type ImageStep =
  | { rotate: 0 | 90 | 180 | 270 }
  | { flip: "horizontal" }
  | { crop: { originX: number; originY: number; width: number; height: number } }
  | { resize: { width: number; height?: number } };

export interface ImageFormat {
  type: "image/png" | "image/jpeg";
  quality?: number;
}

interface Placement {
  width: number;
  height: number;
  matrix: DOMMatrix;
}

function afterStep({ width, height, matrix }: Placement, step: ImageStep): Placement {
  // Multiplying from the left makes the new step act after those already in `matrix`.
  const placed = (next: DOMMatrix, size = { width, height }) => ({ ...size, matrix: next.multiply(matrix) });
  const plain = new DOMMatrix();
  // Mirroring alone would put the picture left of the canvas, so it is moved back by its width: at
  // a width of 100, x = 30 lands on 70.
  if ("flip" in step) return placed(plain.translate(width, 0).scale(-1, 1));
  if ("crop" in step) {
    const { originX, originY, ...size } = step.crop;
    return placed(plain.translate(-originX, -originY), size);
  }
  if ("resize" in step) {
    // A given height wins because the step is spread last. Otherwise the shape is kept: 400 by 300
    // resized to a width of 200 becomes 150 high, and never less than 1.
    const size = { height: Math.max(1, Math.round((height * step.resize.width) / width)), ...step.resize };
    return placed(plain.scale(size.width / width, size.height / height), size);
  }
  const size = step.rotate % 180 === 0 ? { width, height } : { width: height, height: width };
  // Turns about the centre, from the old one to the new. For 400 by 300 turned by 90, the corner
  // (0, 0) lands on (300, 0), the top right of a 300 by 400 picture.
  const centred = plain.translate(size.width / 2, size.height / 2);
  return placed(centred.rotate(step.rotate).translate(-width / 2, -height / 2), size);
}

/** The largest canvas of iOS. */
const SAFE_PIXELS = 4096 * 4096;

function holdsPixels(context: OffscreenCanvasRenderingContext2D): boolean {
  try {
    // A new context fills with opaque black, so an alpha of 255 shows that the pixel was kept. It
    // is cleared again afterwards.
    context.fillRect(0, 0, 1, 1);
    return context.getImageData(0, 0, 1, 1).data[3] === 255;
  } catch {
    // That is the answer.
    return false;
  } finally {
    context.clearRect(0, 0, 1, 1);
  }
}

/** A canvas of that size or, only where the browser refuses one, the largest of that shape. */
function canvasFor(width: number, height: number): OffscreenCanvasRenderingContext2D {
  const context = new OffscreenCanvas(width, height).getContext("2d");
  if (context && (width * height <= SAFE_PIXELS || holdsPixels(context))) return context;
  // For 8192 by 4096 the scale is about 0.707, which gives 5792 by 2896. Rounding down keeps it
  // within the limit.
  const scale = Math.min(1, Math.sqrt(SAFE_PIXELS / (width * height)));
  const smaller = new OffscreenCanvas(Math.floor(width * scale), Math.floor(height * scale)).getContext("2d");
  if (!smaller) throw new Error("there is no canvas");
  return smaller;
}

/** All steps become one drawing, so that no picture of the full size is made in between. */
async function manipulate(picture: Blob, steps: ImageStep[], format: ImageFormat, drawing?: Drawing) {
  requireDrawnPixels();
  const bitmap = await createImageBitmap(picture);
  try {
    const start = { width: bitmap.width, height: bitmap.height, matrix: new DOMMatrix() };
    const { width, height, matrix } = steps.reduce(afterStep, start);
    const context = canvasFor(width, height);
    const { canvas } = context;
    if (format.type === "image/jpeg") {
      // What is transparent would turn black.
      context.fillStyle = "white";
      context.fillRect(0, 0, width, height);
    }
    context.imageSmoothingQuality = "high";
    // The extra scale is 1 unless `canvasFor` returned a smaller canvas; then it shrinks the whole
    // result to fit.
    context.setTransform(
      new DOMMatrix().scale(canvas.width / width, canvas.height / height).multiply(matrix),
    );
    context.drawImage(bitmap, 0, 0);
    // `paintDrawing` sets its own transform, so the drawing covers the finished picture and isn't
    // turned or cropped by the steps.
    if (drawing) paintDrawing(context, drawing);
    // Reports the canvas's real size, which can be below what the steps asked for.
    return { content: await canvas.convertToBlob(format), width: canvas.width, height: canvas.height };
  } finally {
    bitmap.close();
  }
}

function paint(drawing: Drawing): Promise<Blob> {
  requireDrawnPixels();
  const context = canvasFor(drawing.width, drawing.height);
  paintDrawing(context, drawing);
  return context.canvas.convertToBlob({ type: "image/png" });
}

serveCalls(self, { manipulate, paint });
