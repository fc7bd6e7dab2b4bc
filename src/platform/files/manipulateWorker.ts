import { serveCalls } from "../worker/rpc";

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
  const placed = (next: DOMMatrix, size = { width, height }) => ({ ...size, matrix: next.multiply(matrix) });
  const plain = new DOMMatrix();
  if ("flip" in step) return placed(plain.translate(width, 0).scale(-1, 1));
  if ("crop" in step) {
    const { originX, originY, ...size } = step.crop;
    return placed(plain.translate(-originX, -originY), size);
  }
  if ("resize" in step) {
    const size = { height: Math.max(1, Math.round((height * step.resize.width) / width)), ...step.resize };
    return placed(plain.scale(size.width / width, size.height / height), size);
  }
  const size = step.rotate % 180 === 0 ? { width, height } : { width: height, height: width };
  const centred = plain.translate(size.width / 2, size.height / 2);
  return placed(centred.rotate(step.rotate).translate(-width / 2, -height / 2), size);
}

/** All steps become one drawing, so that no picture of the full size is made in between. */
async function manipulate(picture: Blob, steps: ImageStep[], format: ImageFormat) {
  const bitmap = await createImageBitmap(picture);
  try {
    const start = { width: bitmap.width, height: bitmap.height, matrix: new DOMMatrix() };
    const { width, height, matrix } = steps.reduce(afterStep, start);
    const canvas = new OffscreenCanvas(width, height);
    const context = canvas.getContext("2d") as OffscreenCanvasRenderingContext2D;
    if (format.type === "image/jpeg") {
      // What is transparent would turn black.
      context.fillStyle = "white";
      context.fillRect(0, 0, width, height);
    }
    context.imageSmoothingQuality = "high";
    context.setTransform(matrix);
    context.drawImage(bitmap, 0, 0);
    return { content: await canvas.convertToBlob(format), width, height };
  } finally {
    bitmap.close();
  }
}

serveCalls(self, { manipulate });
