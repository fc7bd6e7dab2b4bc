import { useEffect } from "react";
import { createStore } from "@/lib/store";
import { useLatestCallback } from "@/lib/useLatestCallback";
import { useStore } from "@/lib/useStore";
import { nextFrame } from "@/platform/idle";
import type { VideoPlayer, VideoState } from "@/platform/videoPlayer";
import { previewReachedEnd, type TrimRange } from "./trimRange";

const NO_VIDEO = createStore<VideoState>({ playing: false, time: 0, duration: 0 });

export const videoStateOf = (player: VideoPlayer | null) => player?.state ?? NO_VIDEO;

/**
 * Pauses a playing video at the end of the range, and answers whether it plays. It looks at every frame: the
 * player's own reports come only four times a second.
 */
export function useRangeEnd(
  player: VideoPlayer | null,
  range: TrimRange | null,
  onEnd?: () => void,
): boolean {
  const playing = useStore(videoStateOf(player), (state) => state.playing);
  const stopsNow = useLatestCallback(() => {
    if (!player || !range || !previewReachedEnd(range, player.time() * 1000)) return false;
    player.pause();
    onEnd?.();
    return true;
  });
  useEffect(() => {
    if (!playing) return;
    let cancel = () => {};
    const look = () => {
      if (!stopsNow()) cancel = nextFrame(look);
    };
    look();
    return () => cancel();
  }, [playing, stopsNow]);
  return playing;
}
