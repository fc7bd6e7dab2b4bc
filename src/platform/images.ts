import { openObjectUrl } from "./files/objectUrls";

function load(url: string): Promise<void> {
  const image = new Image();
  image.src = url;
  // Never `decode()`: the picture may be huge, and what is decoded for no element is thrown away.
  return new Promise((done) => {
    image.onload = image.onerror = () => done();
  });
}

/** Finds and loads a picture ahead of its first drawing, by its web or file address. A failure changes nothing. */
export async function prefetchImage(uri: string): Promise<void> {
  if (typeof Image === "undefined") return;
  if (!uri.startsWith("file://")) return load(uri);
  const opened = openObjectUrl(uri);
  const url = await opened.url;
  if (url) await load(url);
  opened.release();
}

/** Paints the first frame of a loaded picture: no browser can pause an animated one. */
export function drawFirstFrame(image: HTMLImageElement, canvas: HTMLCanvasElement, maxEdge: number): void {
  const { naturalWidth: width, naturalHeight: height } = image;
  if (width === 0) return;
  const scale = Math.min(1, maxEdge / Math.max(width, height));
  canvas.width = Math.ceil(width * scale);
  canvas.height = Math.ceil(height * scale);
  canvas.getContext("2d")?.drawImage(image, 0, 0, canvas.width, canvas.height);
}

/** Pictures are edited and drawn on in a worker, which needs a canvas of its own. */
export const canDrawOffscreen = (): boolean => typeof OffscreenCanvas === "function";
