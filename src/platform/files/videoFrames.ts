import { startDeadline } from "../deadline";
import { monotonicNow } from "../idle";
import { systemTimers } from "../timers";
import { readsDrawnPixels } from "./drawnPixels";
import { MAX_DRAWN_PIXELS, whenMediaEvent } from "./measureMedia";

const READY_WITHIN_MS = 8000;
const DRAW_AGAIN_MS = 50;

/** Chromium loads no video for a hidden page, so there the time stands still. */
const inFront = (isUp: () => void) => startDeadline(isUp, READY_WITHIN_MS);

/** Whether the player has come to know its video, so that it can seek and play. */
export async function whenReady(player: HTMLVideoElement): Promise<boolean> {
  if (player.error) return false;
  return player.readyState >= player.HAVE_METADATA || whenMediaEvent(player, "loadedmetadata", inFront);
}

/**
 * Fills the canvas with the player's present frame; false when it gives none.
 * WebKit often draws nothing at all, several times in a row, whatever its events and `readyState` say;
 * Chromium seldom does, and only on a busy machine.
 */
export async function drawFrame(
  player: HTMLVideoElement,
  context: CanvasRenderingContext2D | OffscreenCanvasRenderingContext2D,
): Promise<boolean> {
  const { width, height } = context.canvas;
  const end = monotonicNow() + READY_WITHIN_MS;
  for (;;) {
    context.drawImage(player, 0, 0, width, height);
    // A black frame isn't empty: its pixels are opaque.
    const pixels = new Uint32Array(context.getImageData(0, 0, width, height).data.buffer);
    if (pixels.some((pixel) => pixel !== 0)) return true;
    if (monotonicNow() > end) return false;
    await new Promise<void>((resolve) => systemTimers.after(DRAW_AGAIN_MS, resolve));
  }
}

/** The frame of a ready player at that time, as a "data:" address; null when it gives none. */
export async function videoFrame(player: HTMLVideoElement, seconds: number, maxWidth: number) {
  const pixels = () => player.videoWidth * player.videoHeight;
  // A codec that the browser lacks fires no error, but has no size.
  if (pixels() === 0 || pixels() > MAX_DRAWN_PIXELS || !readsDrawnPixels()) return null;
  player.currentTime = seconds;
  if (!(await whenMediaEvent(player, "seeked", inFront))) return null;
  // Of a film that Firefox has encoded itself, it knows the right size only after the first frame.
  const { videoWidth: width, videoHeight: height } = player;
  if (pixels() > MAX_DRAWN_PIXELS) return null;
  const scale = Math.min(1, maxWidth / width);
  const size = { width: Math.round(width * scale), height: Math.ceil(height * scale) };
  const canvas = Object.assign(document.createElement("canvas"), size);
  const context = canvas.getContext("2d");
  return context && (await drawFrame(player, context)) ? canvas.toDataURL("image/jpeg", 0.82) : null;
}
