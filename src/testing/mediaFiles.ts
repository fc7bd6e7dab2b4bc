/** Pictures and clips for tests. Each function refers to nothing outside itself, so that it can be sent into a page. */

export interface PhotoOptions {
  width: number;
  height: number;
  /** Of the left half; the right half has the opposite one. */
  hue?: number;
  /** Marks the JPEG as a phone does that was held upright: it is shown a quarter turn clockwise. */
  turned?: boolean;
}

export async function drawPhoto({ width, height, hue = 0, turned = false }: PhotoOptions): Promise<Blob> {
  const canvas = new OffscreenCanvas(width, height);
  const context = canvas.getContext("2d") as OffscreenCanvasRenderingContext2D;
  for (const half of [0, 1]) {
    context.fillStyle = `hsl(${hue + half * 180} 70% 50%)`;
    context.fillRect((half * width) / 2, 0, width / 2, height);
  }
  const jpeg = await canvas.convertToBlob({ type: "image/jpeg" });
  if (!turned) return jpeg;
  // An Exif segment with one entry: orientation 6.
  const exif = "ffe1 0022 457869660000 4d4d002a 00000008 0001 0112 0003 00000001 00060000 00000000";
  const bytes = Uint8Array.from(exif.match(/\w\w/g) ?? [], (pair) => Number.parseInt(pair, 16));
  return new Blob([jpeg.slice(0, 2), bytes, jpeg.slice(2)], { type: jpeg.type });
}

/** A WebM of 640 × 360 as a browser records it: it doesn't say how long it is. */
export async function recordClip(tenthsOfSecond = 6): Promise<Blob> {
  const canvas = Object.assign(document.createElement("canvas"), { width: 640, height: 360 });
  const context = canvas.getContext("2d") as CanvasRenderingContext2D;
  const recorder = new MediaRecorder(canvas.captureStream(), { mimeType: "video/webm;codecs=vp8" });
  const pieces: Blob[] = [];
  recorder.ondataavailable = ({ data }) => data.size > 0 && pieces.push(data);
  recorder.start(100);
  for (let hue = 200; pieces.length < tenthsOfSecond; hue++) {
    context.fillStyle = `hsl(${hue} 70% 50%)`;
    context.fillRect(0, 0, 640, 360);
    await new Promise(requestAnimationFrame);
  }
  await new Promise((stopped) => {
    recorder.onstop = stopped;
    recorder.stop();
  });
  return new Blob(pieces, { type: "video/webm" });
}
