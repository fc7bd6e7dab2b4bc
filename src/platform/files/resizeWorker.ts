import { serveCalls } from "../worker/rpc";

/** One side in pixels; the other keeps its proportion. */
export type Resize = { width: number } | { height: number };

async function resizeToJpeg(picture: Blob, resize: Resize, quality: number): Promise<Blob> {
  const side = "width" in resize ? { resizeWidth: resize.width } : { resizeHeight: resize.height };
  const bitmap = await createImageBitmap(picture, { ...side, resizeQuality: "high" });
  try {
    // Scaled once more, for a browser that ignores the request or applies it before the picture's turn.
    const scale = "width" in resize ? resize.width / bitmap.width : resize.height / bitmap.height;
    const scaled = (length: number) => Math.max(1, Math.round(length * scale));
    const canvas = new OffscreenCanvas(scaled(bitmap.width), scaled(bitmap.height));
    const context = canvas.getContext("2d") as OffscreenCanvasRenderingContext2D;
    // What is transparent would turn black.
    context.fillStyle = "white";
    context.fillRect(0, 0, canvas.width, canvas.height);
    context.drawImage(bitmap, 0, 0, canvas.width, canvas.height);
    return await canvas.convertToBlob({ type: "image/jpeg", quality });
  } finally {
    bitmap.close();
  }
}

serveCalls(self, { resizeToJpeg });
