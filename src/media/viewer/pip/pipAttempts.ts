import { together } from "@/lib/listen";
import { nativeBaselineNumber } from "@/platform/build";
import { systemTimers } from "@/platform/timers";
import { pictureInPictureSupported, type VideoPlayer } from "@/platform/videoPlayer";
import type { PipAction } from "./pipState";

const PIP_BASELINE = 20;
// A browser allows the floating window only for a few seconds after the tap: don't lengthen these.
const FIRST_ATTEMPT_MS = 120;
const NEXT_ATTEMPT_MS = 250;
const GIVE_UP_MS = 4500;

export function pictureInPictureAvailable(): boolean {
  return (nativeBaselineNumber() ?? 0) >= PIP_BASELINE && pictureInPictureSupported();
}

/** Tries to bring the player into the floating window and reports what becomes of it. Returns a function that ends it. */
export function floatPlayer(
  player: VideoPlayer,
  dispatch: (action: PipAction) => void,
  timers = systemTimers,
): () => void {
  let cancelAttempt = timers.after(FIRST_ATTEMPT_MS, attempt);
  const cancelGiveUp = timers.after(GIVE_UP_MS, () => {
    cancelAttempt();
    player.pause();
    dispatch({ type: "failed", time: player.time() });
  });
  const stopTrying = together(() => cancelAttempt(), cancelGiveUp);

  function attempt(): void {
    player.play();
    player.startPictureInPicture();
    cancelAttempt = timers.after(NEXT_ATTEMPT_MS, attempt);
  }

  return together(
    stopTrying,
    player.onPictureInPicture({
      started() {
        stopTrying();
        dispatch({ type: "started" });
      },
      stopped: (playing) => dispatch({ type: "stopped", playing, time: player.time() }),
    }),
  );
}
