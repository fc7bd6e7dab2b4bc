import { useEffect } from "react";
import { useLatestCallback } from "@/lib/useLatestCallback";
import { nextFrame } from "@/platform/idle";
import type { VideoPlayer } from "@/platform/videoPlayer";
import { useVideoState } from "../../viewer/video/playback";
import { previewReachedEnd, type TrimRange } from "./trimRange";

/**
 * Pauses a playing video at the end of the range, and answers whether it plays. It looks at every frame: the
 * player's own reports come only four times a second.
 */
export function useRangeEnd(
  player: VideoPlayer | null,
  range: TrimRange | null,
  onEnd?: () => void,
): boolean {
  const playing = useVideoState(player, (state) => state.playing);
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
