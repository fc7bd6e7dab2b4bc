import { MAX_DRAWN_PIXELS, whenMediaEvent } from "./measureMedia";

const READY_WITHIN_MS = 8000;

/** Whether the player has come to know its video, so that it can seek and play. */
export async function whenReady(player: HTMLVideoElement): Promise<boolean> {
  if (player.error) return false;
  return (
    player.readyState >= player.HAVE_METADATA || whenMediaEvent(player, "loadedmetadata", READY_WITHIN_MS)
  );
}

/** The frame of a ready player at that time, as a "data:" address; null when it gives none. */
export async function videoFrame(player: HTMLVideoElement, seconds: number, maxWidth: number) {
  const { videoWidth: width, videoHeight: height } = player;
  // A codec that the browser lacks fires no error, but has no size.
  if (width * height === 0 || width * height > MAX_DRAWN_PIXELS) return null;
  player.currentTime = seconds;
  if (!(await whenMediaEvent(player, "seeked"))) return null;
  const scale = Math.min(1, maxWidth / width);
  const size = { width: Math.round(width * scale), height: Math.ceil(height * scale) };
  const canvas = Object.assign(document.createElement("canvas"), size);
  canvas.getContext("2d")?.drawImage(player, 0, 0, size.width, size.height);
  return canvas.toDataURL("image/jpeg", 0.82);
}
