import { createStore } from "@/lib/store";
import { useStore } from "@/lib/useStore";
import type { VideoPlayer, VideoState } from "@/platform/videoPlayer";

export const VIDEO_RATES: readonly number[] = [1, 1.5, 2, 0.5];

const ENDED_WITHIN_S = 0.25;

const NO_VIDEO = createStore<VideoState>({ playing: false, time: 0, duration: 0, soundOnly: false });

/** What is selected of the player's state, followed live. Without a player it is that of a video at rest. */
export function useVideoState<Selected>(
  player: VideoPlayer | null,
  select: (state: VideoState) => Selected,
): Selected {
  return useStore(player?.state ?? NO_VIDEO, select);
}

/** After the last rate, and after one that isn't listed, comes the first. */
export function nextRate(rate: number): number {
  return VIDEO_RATES[VIDEO_RATES.indexOf(rate) + 1] ?? 1;
}

/** With a comma in every language. */
export function rateLabel(rate: number): string {
  return `${String(rate).replace(".", ",")}×`;
}

/** Pauses, or plays: from the start when the video stands at its end. */
export function toggleVideo(player: VideoPlayer): void {
  const { playing, time, duration } = player.state.getSnapshot();
  if (!playing && duration > 0 && time >= duration - ENDED_WITHIN_S) player.seek(0);
  if (playing) player.pause();
  else player.play();
}
