import { listen } from "@/lib/listen";
import { requireDrawnPixels } from "../files/drawnPixels";
import { drawFrame } from "../files/videoFrames";
import { systemTimers } from "../timers";

export type CameraFacing = "back" | "front";
export type FlashMode = "auto" | "on" | "off";

export interface LiveCamera {
  /** A JPEG at the camera's full size, upright and without any metadata. */
  takePicture(flash: FlashMode): Promise<Blob>;
  /** Lets go of the camera, also one that is still starting. A picture that is being taken is finished first. */
  stop(): void;
}

interface CameraEvents {
  onReady(): void;
  /** It didn't start, or was taken away. */
  onFailure(): void;
}

const JPEG_QUALITY = 0.95;
const STILL_WITHIN_MS = 5000;
/** Unasked, a browser gives 640 × 480, and where it can't take a still, a frame of the video is the photo. */
const PREFERRED_SIZE = { width: { ideal: 2560 }, height: { ideal: 1920 } };

/** Whether the browser can have a camera flash at all. It says nothing of the device having a flash. */
export const flashAvailable = (): boolean => typeof ImageCapture === "function";

/** The sensor's own photo, with the flash; null where the browser or this camera can't take one. */
async function takeStill(track: MediaStreamTrack, flash: FlashMode): Promise<ImageBitmap | null> {
  try {
    const capture = new ImageCapture(track);
    const mode = flash === "on" ? "flash" : flash;
    const { fillLightMode } = await capture.getPhotoCapabilities();
    const settings: PhotoSettings = fillLightMode?.includes(mode) ? { fillLightMode: mode } : {};
    return await createImageBitmap(await capture.takePhoto(settings));
  } catch {
    return null;
  }
}

/** Drawing it anew is also what leaves the place and the device out of the file. */
async function encode(source: ImageBitmap | HTMLVideoElement, width: number, height: number): Promise<Blob> {
  const canvas = new OffscreenCanvas(width, height);
  const context = canvas.getContext("2d");
  if (source instanceof ImageBitmap) context?.drawImage(source, 0, 0);
  else if (!context || !(await drawFrame(source, context))) throw new Error("the camera gives no picture");
  return canvas.convertToBlob({ type: "image/jpeg", quality: JPEG_QUALITY });
}

/** When the last camera has been let go of. Until then the next one may not start. */
let freed: Promise<unknown> = Promise.resolve();

/** Shows the camera in the element until it is stopped. A device with one camera gives that for both facings. */
export function startCamera(preview: HTMLVideoElement, facing: CameraFacing, on: CameraEvents): LiveCamera {
  let stream: MediaStream | null = null;
  let stopped = false;
  let taking: Promise<unknown> = Promise.resolve();
  const fail = () => stopped || on.onFailure();
  const stopListening = listen(preview, "playing", on.onReady);

  function release() {
    for (const track of stream?.getTracks() ?? []) track.stop();
    // By now the element may show the next camera.
    if (preview.srcObject === stream) preview.srcObject = null;
  }

  async function start() {
    await freed;
    if (stopped) return;
    // Else its first photo would fail, while the system's own camera can take one.
    requireDrawnPixels();
    const facingMode = facing === "back" ? "environment" : "user";
    stream = await navigator.mediaDevices.getUserMedia({ video: { facingMode, ...PREFERRED_SIZE } });
    if (stopped) return release();
    const [track] = stream.getVideoTracks();
    listen(track, "ended", fail);
    // People expect a mirror of a camera that faces them. The photo itself isn't turned.
    preview.style.scale = track?.getSettings().facingMode === "user" ? "-1 1" : "";
    preview.srcObject = stream;
    await preview.play();
  }
  start().catch(fail);

  async function take(flash: FlashMode): Promise<Blob> {
    const [track] = stream?.getVideoTracks() ?? [];
    if (track?.readyState !== "live") throw new Error("the camera isn't running");
    requireDrawnPixels();
    const overdue = new Promise<null>((resolve) => systemTimers.after(STILL_WITHIN_MS, () => resolve(null)));
    const still = await Promise.race([takeStill(track, flash), overdue]);
    if (!still) return encode(preview, preview.videoWidth, preview.videoHeight);
    return encode(still, still.width, still.height).finally(() => still.close());
  }

  return {
    takePicture(flash) {
      const picture = take(flash);
      taking = picture.catch(() => {});
      return picture;
    },
    stop() {
      stopped = true;
      stopListening();
      freed = Promise.all([freed, taking]).then(release);
    },
  };
}
