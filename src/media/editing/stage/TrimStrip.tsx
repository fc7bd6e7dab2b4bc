/*
 * Puts the trim bar under a video and turns each move of a handle into three things: a haptic
 * tick, a paused player at that handle's frame, and a new range for the parent. The range itself
 * lives with the parent; only the last ticked step is kept here.
 */
import { useRef } from "react";
import { feelSelection } from "@/design/haptics";
import type { VideoPlayer } from "@/platform/videoPlayer";
import { namedAssetUri } from "../../files/assetFiles";
import type { AttachmentTrayItem } from "../../tray/attachmentTray";
import { TrimBar } from "../video/TrimBar";
import { canTrim, fullRange, handleTime, STEP_MS, type TrimHandle, type TrimRange } from "../video/trimRange";
import { videoTrimAvailable } from "../video/videoEdit";

interface TrimStripProps {
  asset: AttachmentTrayItem;
  player: VideoPlayer | null;
  trim: TrimRange | null;
  disabled: boolean;
  onChange: (trim: TrimRange) => void;
}

/** The bar under a video that can be cut. The card shows the frame of the handle that moves. */
export function TrimStrip({ asset, player, trim, disabled, onChange }: TrimStripProps) {
  const lastStep = useRef(-1);
  const durationMs = asset.durationMs ?? 0;
  const uri = namedAssetUri(asset);
  // Stands after the hook, since React needs the same hooks on every render. An unknown duration
  // counts as 0 by now.
  if (!uri || !canTrim(durationMs) || !videoTrimAvailable()) return null;

  function move(range: TrimRange, handle: TrimHandle) {
    const time = handleTime(range, handle);
    // Ticks once per step crossed, not once per pointer move.
    const step = Math.floor(time / STEP_MS);
    if (step !== lastStep.current) feelSelection();
    lastStep.current = step;
    player?.pause();
    // The range is in milliseconds, the player's position in seconds: 1500 becomes 1.5.
    player?.seek(time / 1000);
    onChange(range);
  }

  return (
    <TrimBar
      {...{ uri, durationMs, disabled }}
      mimeType={asset.mimeType}
      range={trim ?? fullRange(durationMs)}
      height={46}
      testID="stage-trim"
      onGrab={() => {
        // No time from 0 up gives step -1, so the first move of each grab ticks.
        lastStep.current = -1;
      }}
      onRangeChange={move}
    />
  );
}
