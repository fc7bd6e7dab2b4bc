import { type RefCallback, useEffect, useState } from "react";
import { createVideoPlayer, type VideoPlayer } from "@/platform/videoPlayer";
import type { Asset } from "@/repositories/client";
import { recallVideoPosition, rememberVideoPosition } from "./videoMemory";

/**
 * A player for the `<video>` that is given the ref. It begins at `startAt` if that is above 0, else where the
 * video was left, and keeps that memory up to date.
 */
export function useVideoPlayer(
  { storageKey, durationMs }: Asset,
  url: string | null | undefined,
  startAt: number,
): [VideoPlayer | null, RefCallback<HTMLVideoElement>] {
  const [element, attach] = useState<HTMLVideoElement | null>(null);
  const [player, setPlayer] = useState<VideoPlayer | null>(null);
  useEffect(() => {
    if (!element || !url) return;
    const created = createVideoPlayer(element, url, {
      startAt: startAt > 0 ? startAt : recallVideoPosition(storageKey),
      knownDuration: (durationMs ?? 0) / 1000,
    });
    const stop = created.state.subscribe(() => {
      const { time, duration } = created.state.getSnapshot();
      rememberVideoPosition(storageKey, time, duration);
    });
    setPlayer(created);
    return () => {
      stop();
      created.release();
      setPlayer(null);
    };
  }, [element, url, storageKey, durationMs, startAt]);
  return [player, attach];
}
