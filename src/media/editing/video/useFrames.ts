import { useEffect, useState } from "react";
import { createGeneration, type IsCurrent } from "@/lib/generation";
import { withVideoPlayer } from "@/platform/files/measureMedia";
import { readFile } from "@/platform/files/pageFiles";
import { videoFrame, whenReady } from "@/platform/files/videoFrames";
import { frameTimes } from "./trimRange";

const MAX_FRAME_WIDTH = 160;

/** From a player of their own: seeking the one on screen would flicker through the video. */
async function takeFrames(file: Blob | null, times: number[], isWanted: IsCurrent): Promise<string[]> {
  if (!file) return [];
  return withVideoPlayer(file, async (player) => {
    if (!(await whenReady(player))) return [];
    const frames: string[] = [];
    for (const time of times) {
      const frame = isWanted() && (await videoFrame(player, time, MAX_FRAME_WIDTH));
      if (!frame) return [];
      frames.push(frame);
    }
    return frames;
  });
}

/** So many small frames from all over the video: null while they are taken, none when it gives none. */
export function useFrames(uri: string, mimeType: string, durationMs: number, count: number): string[] | null {
  const key = `${uri}:${durationMs}:${count}`;
  const [taken, setTaken] = useState<{ key: string; frames: string[] } | null>(null);
  useEffect(() => {
    if (count === 0) return;
    const requests = createGeneration();
    const isCurrent = requests.next();
    void readFile(uri, mimeType)
      .then((file) => takeFrames(file, frameTimes(durationMs, count), isCurrent))
      .catch(() => [])
      .then((frames) => isCurrent() && setTaken({ key, frames }));
    return requests.cancel;
  }, [key, uri, mimeType, durationMs, count]);
  return taken?.key === key ? taken.frames : null;
}
