import type { Pan } from "@/platform/input/gestures";

export const SWIPE_DISTANCE = 22;
export const SWIPE_VELOCITY = 450;

/** Up or to the left shows the next pin (1), the other way the one before (-1); 0 for too little. */
export function swipeStep({ dx, dy, velocityX, velocityY }: Omit<Pan, "origin">): 1 | 0 | -1 {
  const [distance, velocity] = Math.abs(dy) >= Math.abs(dx) ? [dy, velocityY] : [dx, velocityX];
  if (Math.abs(distance) < SWIPE_DISTANCE && Math.abs(velocity) < SWIPE_VELOCITY) return 0;
  return (distance || velocity) < 0 ? 1 : -1;
}
