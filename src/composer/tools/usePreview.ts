import { useEffect, useState } from "react";
import { createGeneration, type IsCurrent } from "@/lib/generation";
import { together } from "@/lib/listen";
import { useLatestCallback } from "@/lib/useLatestCallback";
import { createJobChain } from "@/media/files/jobChain";
import { createBlobUrl } from "@/platform/files/blobUrl";
import { readsDrawnPixels } from "@/platform/files/drawnPixels";
import { MAX_DRAWN_PIXELS, measureImage, measureVideo, withVideoPlayer } from "@/platform/files/measureMedia";
import { resizeToJpeg } from "@/platform/files/resizeImage";
import { videoFrame, whenReady } from "@/platform/files/videoFrames";
import { systemTimers } from "@/platform/timers";

/** A photo or video that isn't imported yet, measured and drawn small. */
export interface Preview {
  file: Blob;
  width: number;
  height: number;
  /** In milliseconds. */
  duration?: number;
  /** The source of an `<img>`; null for a file that is too large to draw, or that the browser can't read. */
  picture: string | null;
}

const LONG_SIDE = 576;
const QUALITY = 0.8;
const FRAME_SECONDS = 0.3;
/** A tile that is scrolled past at once asks for nothing. */
const ASK_AFTER_MS = 90;
const MAX_KEPT = 240;

/** A screen of whole photos would take gigabytes, so they are decoded one at a time. A slow video delays no photo. */
const photoJobs = createJobChain<Preview>();
const videoJobs = createJobChain<Preview>();
/** In the order of their last use. */
const kept = new Map<string, Preview>();
let lastJob = 0;

async function previewOfVideo(file: Blob): Promise<Preview> {
  const picture = await withVideoPlayer(file, async (player) =>
    (await whenReady(player)) ? videoFrame(player, FRAME_SECONDS, LONG_SIDE) : null,
  );
  return { file, picture, ...(await measureVideo(file)) };
}

async function previewOfPhoto(file: Blob): Promise<Preview> {
  const { width, height } = await measureImage(file);
  if (width * height === 0 || width * height > MAX_DRAWN_PIXELS)
    return { file, width, height, picture: null };
  // Where no small picture can be made of it, the photo shows itself.
  const small = readsDrawnPixels() ? await resizeToJpeg(file, { width, height }, LONG_SIDE, QUALITY) : file;
  return { file, width, height, picture: createBlobUrl(small) };
}

/** Null when it fails, or when nobody wants it any more by its turn. */
function makePreview(file: Blob, isWanted: IsCurrent): Promise<Preview | null> {
  const [jobs, make] = file.type.startsWith("video/")
    ? [videoJobs, previewOfVideo]
    : [photoJobs, previewOfPhoto];
  return jobs.run(String(++lastJob), async () => (isWanted() ? make(file) : null));
}

function keep(key: string, preview: Preview): void {
  kept.delete(key);
  kept.set(key, preview);
  for (const [oldKey, { picture }] of [...kept].slice(0, -MAX_KEPT)) {
    kept.delete(oldKey);
    if (picture) URL.revokeObjectURL(picture);
  }
}

/** The preview of the file that `key` stands for; null until it is made, and when that fails. */
export function usePreview(key: string, readFile: () => Promise<Blob>): Preview | null {
  const [preview, setPreview] = useState(() => kept.get(key) ?? null);
  const read = useLatestCallback(readFile);
  useEffect(() => {
    const requests = createGeneration();
    const isCurrent = requests.next();
    const cancelTimer = systemTimers.after(ASK_AFTER_MS, async () => {
      const made =
        kept.get(key) ??
        (await read().then(
          (file) => makePreview(file, isCurrent),
          () => null,
        ));
      if (made) keep(key, made);
      if (isCurrent()) setPreview(made);
    });
    return together(cancelTimer, requests.cancel);
  }, [key, read]);
  return preview;
}
