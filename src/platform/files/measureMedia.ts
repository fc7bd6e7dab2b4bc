import { listen, together } from "@/lib/listen";
import { systemTimers } from "../timers";
import { createBlobUrl } from "./blobUrl";

/** A small file can hold a huge picture: 49 kB of PNG took 2 GB to draw. Nothing larger than this is drawn. */
export const MAX_DRAWN_PIXELS = 2 ** 26;

const MEASURE_MS = 8000;

export interface PixelSize {
  width: number;
  height: number;
}

/** True at the first of these events, false at an error or when the time is up, which `startClock` tells. */
export function whenMediaEvent(
  element: HTMLElement,
  types: string | string[],
  startClock = (isUp: () => void) => systemTimers.after(MEASURE_MS, isUp),
) {
  return new Promise<boolean>((resolve) => {
    const end = (arrived: boolean) => () => {
      stop();
      resolve(arrived);
    };
    const stop = together(
      listen(element, types, end(true)),
      listen(element, "error", end(false)),
      startClock(end(false)),
    );
  });
}

/** A picture says how large it is near its beginning, and loading all of ten photos keeps the page busy. */
const HEAD_BYTES = 2 ** 18;

/** The size as the picture is shown, after its turn; 0 × 0 where the browser can't read it. Decodes nothing. */
export async function measureImage(blob: Blob): Promise<PixelSize> {
  if (blob.size <= HEAD_BYTES) return measureLoaded(blob);
  const size = await measureLoaded(blob.slice(0, HEAD_BYTES, blob.type));
  return size.width * size.height > 0 ? size : measureLoaded(blob);
}

async function measureLoaded(blob: Blob): Promise<PixelSize> {
  const image = new Image();
  const url = createBlobUrl(blob);
  image.src = url;
  // Never `decode()`, which would make the pixels before their number is known.
  await whenMediaEvent(image, "load");
  URL.revokeObjectURL(url);
  return { width: image.naturalWidth, height: image.naturalHeight };
}

/** Calls `use` with a muted player outside the document, and frees its decoder afterwards. */
export async function withVideoPlayer<Result>(
  blob: Blob,
  use: (player: HTMLVideoElement) => Promise<Result>,
) {
  const url = createBlobUrl(blob);
  const settings = { muted: true, playsInline: true, preload: "auto", src: url };
  const player = Object.assign(document.createElement("video"), settings);
  try {
    // A phone loads nothing for a detached player by itself.
    player.load();
    return await use(player);
  } finally {
    player.removeAttribute("src");
    player.load();
    URL.revokeObjectURL(url);
  }
}

/** 0 × 0 where the browser can't decode the picture. The duration is in milliseconds, absent when unknown. */
export function measureVideo(blob: Blob): Promise<PixelSize & { duration?: number }> {
  return withVideoPlayer(blob, async (player) => {
    await whenMediaEvent(player, "loadedmetadata");
    const size = { width: player.videoWidth, height: player.videoHeight };
    if (player.duration === Number.POSITIVE_INFINITY) {
      // The length of a streamed recording is known only after a seek past its end.
      player.currentTime = Number.MAX_SAFE_INTEGER;
      await whenMediaEvent(player, "seeked");
    }
    return Number.isFinite(player.duration) ? { ...size, duration: player.duration * 1000 } : size;
  });
}
