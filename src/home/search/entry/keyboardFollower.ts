import { createAnimatedValue } from "@/design/animation/animatedValue";
import type { SoftKeyboardEvent } from "@/platform/keyboard/keyboard";

/** A smaller change under the wide search is a strip of suggestions that comes or goes. */
export const KEYBOARD_JITTER = 100;
/** While the focus passes to the wide search, the keyboard may begin to hide and come back. */
const WIDE_GRACE_MS = 700;

interface KeyboardFacts {
  keyboardHidden: boolean;
  fieldFocused: boolean;
  keyboardVisible: boolean;
}

export function shouldResetKeyboardGeometry({
  keyboardHidden,
  fieldFocused,
  keyboardVisible,
}: KeyboardFacts): boolean {
  return keyboardHidden || (!fieldFocused && !keyboardVisible);
}

export type KeyboardFollower = ReturnType<typeof createKeyboardFollower>;

/** The keyboard as the entry bar follows it: only its own, and calmed while the wide search is open. */
export function createKeyboardFollower(now: () => number) {
  const height = createAnimatedValue(0);
  /** 0 with the keyboard hidden, 1 with it up. */
  const progress = createAnimatedValue(0);
  let engaged = false;
  let holding = false;
  /** `lock` is the height at which the wide search's keyboard has settled. */
  let wide: { lock: number; graceUntil: number } | null = null;
  /** The height from which the running movement counts as wholly up. */
  let upFrom = 0;

  function follow(to: number): void {
    if (!engaged || holding) return;
    height.set(to);
    progress.set(to > 0 ? Math.min(1, to / upFrom) : 0);
  }

  function drop(): void {
    height.set(0);
    progress.set(0);
    if (wide) wide.lock = 0;
  }

  function reset(): void {
    engaged = false;
    drop();
  }

  function ignores(target: number): boolean {
    if (!wide) return false;
    if (target === 0) return now() < wide.graceUntil;
    return wide.lock > 0 && Math.abs(target - wide.lock) < KEYBOARD_JITTER;
  }

  return {
    height,
    progress,
    reset,
    /** Forgets the height, but would follow a keyboard that still came. */
    drop,

    /** The keyboard is the bar's from now on; `standing` is the height that it has already. */
    engage(standing = 0): void {
      engaged = true;
      if (standing === 0 || height.get() > 0) return;
      upFrom = standing;
      follow(standing);
    },

    openWide(): void {
      engaged = true;
      // A keyboard that is up already stays up, and then no end is reported.
      wide = { lock: progress.get() === 1 ? height.get() : 0, graceUntil: now() + WIDE_GRACE_MS };
    },

    closeWide(): void {
      wide = null;
    },

    onKeyboardEvent({ type, height: target }: SoftKeyboardEvent): void {
      if (type === "start") {
        holding = ignores(target);
        const from = height.get();
        upFrom = from > 0 && target > 0 ? Math.min(from, target) : Math.max(from, target);
      } else if (type === "frame") {
        follow(target);
      } else if (type === "end") {
        follow(target);
        if (target <= 0) reset();
        else if (wide?.lock === 0) wide.lock = target;
        holding = false;
      }
    },
  };
}
