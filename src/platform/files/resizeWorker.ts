import { serveCalls } from "../worker/rpc";
import { requireDrawnPixels } from "./drawnPixels";
import type { PixelSize } from "./measureMedia";

const JPEG_START = [0xff, 0xd8];

async function isJpeg(picture: Blob): Promise<boolean> {
  const start = new Uint8Array(await picture.slice(0, JPEG_START.length).arrayBuffer());
  return JPEG_START.every((byte, index) => start[index] === byte);
}

/**
 * A JPEG can be decoded at some eighths of its size, which takes a tenth of the time and memory. Null where the
 * browser has no decoder that does so, or for another kind of picture.
 */
async function decodeCoarsely(picture: Blob, size: PixelSize, scale: number): Promise<VideoFrame | null> {
  const eighths = Math.ceil(scale * 8);
  if (eighths >= 8 || typeof ImageDecoder === "undefined" || !(await isJpeg(picture))) return null;
  const decoder = new ImageDecoder({
    type: "image/jpeg",
    data: await picture.arrayBuffer(),
    desiredWidth: Math.ceil((size.width * eighths) / 8),
    desiredHeight: Math.ceil((size.height * eighths) / 8),
  });
  try {
    const { image } = await decoder.decode();
    if (Math.max(image.displayWidth, image.displayHeight) >= Math.max(size.width, size.height) * scale)
      return image;
    image.close();
    return null;
  } finally {
    decoder.close();
  }
}

async function resizeToJpeg(
  picture: Blob,
  size: PixelSize,
  longSide: number,
  quality: number,
): Promise<Blob> {
  requireDrawnPixels();
  const scale = Math.min(1, longSide / Math.max(size.width, size.height));
  const [width, height] = [size.width, size.height].map((side) => Math.max(1, Math.round(side * scale))) as [
    number,
    number,
  ];
  // Only one side: some browsers apply the request before the picture's turn.
  const side = width >= height ? { resizeWidth: width } : { resizeHeight: height };
  const image =
    (await decodeCoarsely(picture, size, scale).catch(() => null)) ??
    (await createImageBitmap(picture, { ...side, resizeQuality: "high" }));
  try {
    // The canvas is read once and never shown, so it needn't go to the graphics processor and back.
    const canvas = new OffscreenCanvas(width, height);
    const context = canvas.getContext("2d", {
      willReadFrequently: true,
    }) as OffscreenCanvasRenderingContext2D;
    // What is transparent would turn black.
    context.fillStyle = "white";
    context.fillRect(0, 0, width, height);
    context.imageSmoothingQuality = "high";
    context.drawImage(image, 0, 0, width, height);
    return await canvas.convertToBlob({ type: "image/jpeg", quality });
  } finally {
    image.close();
  }
}

serveCalls(self, { resizeToJpeg });
