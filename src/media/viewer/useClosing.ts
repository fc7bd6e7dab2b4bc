import { useEffect, useState } from "react";
import { useAnimatedValue } from "@/design/animation/useAnimatedValue";
import { durations } from "@/design/timing";
import { useReduceMotion } from "@/design/useReduceMotion";
import { useLatestCallback } from "@/lib/useLatestCallback";
import { systemTimers } from "@/platform/timers";

/** A sheet or an editor that follows the viewer comes up this long after the press. */
export const HOST_DELAY_MS = 350;

/** Closes the viewer, and runs `then` once it has gone and `delayMs` have passed since the call. */
export type CloseViewer = (then?: () => void, delayMs?: number) => void;

/** Fades the viewer in, and out again before `onClose` takes it away. It closes only once. */
export function useClosing(onClose: () => void) {
  const fadeMs = useReduceMotion() ? 0 : durations.quick;
  const opacity = useAnimatedValue(0);
  const [closing, setClosing] = useState(false);
  useEffect(() => {
    if (!closing) opacity.timing(1, { duration: fadeMs });
  }, [opacity, closing, fadeMs]);

  const close: CloseViewer = useLatestCallback((then?: () => void, delayMs?: number) => {
    if (closing) return;
    setClosing(true);
    opacity.timing(0, { duration: fadeMs }, (finished) => {
      if (!finished) return;
      onClose();
      // Never cancelled: it belongs to the screen that the viewer leaves behind.
      if (then) systemTimers.after(Math.max((delayMs ?? 0) - fadeMs, 0), then);
    });
  });
  return { opacity, closing, close };
}
