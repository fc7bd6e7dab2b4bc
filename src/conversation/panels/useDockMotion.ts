import { type RefCallback, useEffect, useRef } from "react";
import { easeOutCubic } from "@/design/animation/curves";
import { animatedStyle, useAnimatedValue } from "@/design/animation/useAnimatedValue";
import { cubicBezier } from "@/design/timing";
import { useReduceMotion } from "@/design/useReduceMotion";
import { useLatestCallback } from "@/lib/useLatestCallback";

const ENTER = { duration: 260, easing: easeOutCubic };
/** The curve is exactly t³. */
const EXIT = { duration: 200, easing: cubicBezier(1 / 3, 0, 2 / 3, 0) };

interface DockMotion {
  scrimRef: RefCallback<HTMLElement>;
  panelRef: RefCallback<HTMLElement>;
  /** However often it is asked for, there is one exit and one report of its end. */
  close(): void;
}

/** Fades the scrim and the panel in, while the panel rises by its own height, and out again. */
export function useDockMotion(onClose: () => void): DockMotion {
  const still = useReduceMotion();
  const shown = useAnimatedValue(still ? 1 : 0);
  const closing = useRef(false);
  const reportClosed = useLatestCallback(onClose);

  useEffect(() => shown.timing(1, ENTER), [shown]);

  const close = useLatestCallback(() => {
    if (closing.current) return;
    closing.current = true;
    if (still) reportClosed();
    else shown.timing(0, EXIT, (finished) => finished && reportClosed());
  });

  return {
    close,
    scrimRef: animatedStyle([shown], () => ({ opacity: shown.get() })),
    panelRef: animatedStyle([shown], () => ({
      opacity: shown.get(),
      transform: shown.get() === 1 ? "" : `translateY(${(1 - shown.get()) * 100}%)`,
    })),
  };
}
