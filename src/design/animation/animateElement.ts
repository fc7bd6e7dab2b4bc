import { systemTimers } from "@/platform/timers";
import { type AnimationEnd, OVERDUE_MS, type Timing } from "./animatedValue";
import { standardCurve } from "./curves";

/**
 * Plays keyframes over the element's own style, with no script work between frames. The first keyframe
 * holds during the delay; nothing stays behind at the end. Returns a function that interrupts the animation.
 */
export function animateElement(
  element: Element,
  keyframes: Keyframe[] | PropertyIndexedKeyframes,
  { duration, easing = standardCurve, delay = 0 }: Timing,
  onEnd?: AnimationEnd,
): () => void {
  const animation = element.animate(keyframes, { duration, delay, easing: easing.css, fill: "backwards" });
  if (!onEnd) return () => animation.cancel();

  let ended = false;
  const end = (finished: boolean) => {
    if (ended) return;
    ended = true;
    cancelTimer();
    animation.cancel();
    onEnd(finished);
  };
  const cancelTimer = systemTimers.after(delay + duration + OVERDUE_MS, () => end(true));
  animation.onfinish = () => end(true);
  return () => end(false);
}
