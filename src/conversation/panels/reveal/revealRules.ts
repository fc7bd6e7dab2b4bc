import { isPressClaimed } from "@/platform/input/pointers";
import type { TouchObserver } from "@/platform/input/touches";
import type { Point } from "@/platform/measure";

export const CARD_SCALE = 0.94;

/** How far below the safe area a pull may start, and how far it must go. */
const PULL_ZONE = 132;
const PULL_DISTANCE = 72;
const PULL_MAX_SLANT = 0.6;

/** The share of the viewport by which the card moves, and what it then still covers of the panel's slot. */
export function revealGeometry(height: number, revealed: number, top: number, bottom: number) {
  const usable = Math.max(1, height - top - bottom);
  const shrink = (height * (1 - CARD_SCALE)) / 2;
  const needed = (top + revealed - shrink) / usable;
  const fraction = height <= 0 || revealed <= 0 ? 0.58 : Math.min(0.85, Math.max(0.15, needed));
  return { fraction, bottom: Math.max(0, height - usable * fraction - shrink) };
}

/** Watches for one finger that pulls down from the top of the screen, unless it would scroll there. */
export function watchPull(
  safeTop: number,
  onPull: () => void,
  scrolls: (finger: Point) => boolean = () => false,
): TouchObserver {
  return watchPullFrom((finger) => finger.y <= safeTop + PULL_ZONE && !scrolls(finger), onPull);
}

/**
 * Watches for one finger that pulls down, if it may start where it does and no gesture has claimed its press.
 * It decides when the finger leaves.
 */
export function watchPullFrom(mayStart: (finger: Point) => boolean, onPull: () => void): TouchObserver {
  let start: Point | null = null;
  return {
    onStart({ touches: [finger, second] }) {
      start = finger && !second && mayStart(finger) ? finger : null;
    },
    onMove({ touches }) {
      if (touches.length > 1) start = null;
    },
    onCancel() {
      start = null;
    },
    onEnd({ changed: [end] }) {
      const from = start;
      start = null;
      if (!from || !end || isPressClaimed()) return;
      const down = end.y - from.y;
      if (down > PULL_DISTANCE && Math.abs(end.x - from.x) < PULL_MAX_SLANT * down) onPull();
    },
  };
}
