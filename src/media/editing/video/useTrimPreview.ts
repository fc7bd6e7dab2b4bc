/*
 * Ties a player to the video element and keeps the chosen range beside it. Grabbing or moving a
 * handle pauses and seeks to that handle's time, while `toggle` plays the range, which
 * `useRangeEnd` stops at its end. Until an element is there, the player is null and its calls are
 * skipped.
 */
import { useEffect, useState } from "react";
import { together } from "@/lib/listen";
import { appState } from "@/platform/appState";
import { createVideoPlayer, type VideoPlayer } from "@/platform/videoPlayer";
import { useVideoState } from "../../viewer/video/playback";
import { fullRange, handleTime, previewStartMs, type TrimHandle, type TrimRange } from "./trimRange";
import { useRangeEnd } from "./useRangeEnd";

/** The chosen part of a video, and a player in the element that shows the moved handle's frame or plays that part. */
export function useTrimPreview(
  element: HTMLVideoElement | null,
  url: string,
  knownDurationMs: number | null,
) {
  const [player, setPlayer] = useState<VideoPlayer | null>(null);
  useEffect(() => {
    if (!element) return;
    const created = createVideoPlayer(element, url);
    setPlayer(created);
    // Pauses the preview as soon as the app is no longer active.
    const stopWatching = appState.subscribe(() => {
      if (appState.getSnapshot() !== "active") created.pause();
    });
    return together(stopWatching, created.release);
  }, [element, url]);

  const reported = useVideoState(player, (state) => state.duration);
  // A known duration of null or 0 gives way to the player's, which is in seconds.
  const durationMs = knownDurationMs || Math.round(reported * 1000);
  const [chosen, setChosen] = useState<{ durationMs: number; range: TrimRange } | null>(null);
  // A range counts only for the duration it was chosen for; with another one the whole video is
  // chosen again.
  const range = chosen?.durationMs === durationMs ? chosen.range : fullRange(durationMs);
  const playing = useRangeEnd(player, range);

  function show(ms: number) {
    player?.pause();
    player?.seek(ms / 1000);
  }

  return {
    durationMs,
    range,
    playing,
    pause: () => player?.pause(),
    grab: (handle: TrimHandle) => show(handleTime(range, handle)),
    choose(next: TrimRange, handle: TrimHandle) {
      setChosen({ durationMs, range: next });
      show(handleTime(next, handle));
    },
    toggle() {
      if (playing) return player?.pause();
      player?.seek(previewStartMs(range, player.time() * 1000) / 1000);
      player?.play();
    },
  };
}
