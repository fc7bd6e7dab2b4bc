import { useEffect, useState } from "react";
import type { VideoPlayer, VideoSound } from "@/platform/videoPlayer";

const FULL_SOUND: VideoSound = { muted: false, rate: 1 };

/** The player of the page on screen, and its sound. A rate or muting belongs to the one video it was last set on. */
export function useViewerVideo(assetId: string) {
  const [player, setPlayer] = useState<VideoPlayer | null>(null);
  const [lastSet, setLastSet] = useState<{ assetId: string; sound: VideoSound } | null>(null);
  const sound = lastSet?.assetId === assetId ? lastSet.sound : FULL_SOUND;
  useEffect(() => player?.setSound(sound), [player, sound]);
  return { player, setPlayer, sound, setSound: (next: VideoSound) => setLastSet({ assetId, sound: next }) };
}
