import {
  type AnimatedValue,
  type AnimationClock,
  createAnimatedValue,
  pageClock,
  type Timing,
} from "@/design/animation/animatedValue";
import { keyboard } from "@/platform/keyboard/keyboard";
import { reduceMotion } from "@/platform/window";

/** Nothing is held: the spacer follows the keyboard, blended with a running release. */
export const HOLD_IDLE = 0;
/** A surface stands in the keyboard's space. */
export const HOLD_OPEN = 1;
/** The surface has closed, and its space waits for the keyboard to come back. */
export const HOLD_RELEASING = 2;
/** This much counts as no keyboard, and heights that differ by no more are the same. */
export const HOLD_TOLERANCE = 1;
export const HOLD_RELEASE_MS = 250;
export const HOLD_RELEASING_TIMEOUT_MS = 900;
export const KEYBOARD_HIDDEN_SETTLE_MS = 400;

/**
 * Keeps the keyboard's space while a surface takes its place, so that what stands above doesn't jump twice.
 * It doesn't listen to the keyboard: the spacer that is given the hold feeds it.
 */
export interface KeyboardHold {
  phase: AnimatedValue;
  /** The height that is kept; while idle, where the keyboard last came to rest. */
  steady: AnimatedValue;
  /** 1 once the keyboard began to move under the hold. */
  moved: AnimatedValue;
  releaseFrom: AnimatedValue;
  /** The weight of `releaseFrom` in the covered height, running from 1 to 0. */
  release: AnimatedValue;
  /** The height of the keyboard's last reported movement; -1 while none was reported since it was last found up. */
  lastNativeHeight: AnimatedValue;
  clock: AnimationClock;
}

export function createKeyboardHold(clock = pageClock): KeyboardHold {
  const cell = (initial: number) => createAnimatedValue(initial, clock);
  return {
    phase: cell(HOLD_IDLE),
    steady: cell(keyboard.height()),
    moved: cell(0),
    releaseFrom: cell(0),
    release: cell(0),
    lastNativeHeight: cell(-1),
    clock,
  };
}

/** Call it before dismissing the keyboard. A hold that is open or releasing starts afresh. */
export function openKeyboardHold(hold: KeyboardHold): void {
  hold.moved.set(0);
  hold.release.set(0);
  hold.phase.set(HOLD_OPEN);
}

/** Call it after giving the field its focus again; the space is given up if the keyboard doesn't come back. */
export function closeKeyboardHold(hold: KeyboardHold): void {
  if (hold.phase.get() !== HOLD_OPEN) return;
  const phase = phaseOnMenuClose(hold.steady.get(), hold.moved.get() === 1);
  hold.phase.set(phase);
  if (phase !== HOLD_RELEASING) return;
  hold.clock.after(HOLD_RELEASING_TIMEOUT_MS, () => {
    if (hold.phase.get() === HOLD_RELEASING && !keyboard.isVisible()) releaseKeyboardHold(hold, 0);
  });
}

/** Slides the held space to the keyboard's live height. False when nothing was held. */
export function releaseKeyboardHold(hold: KeyboardHold, height?: number): boolean {
  if (hold.phase.get() === HOLD_IDLE) return false;
  hold.releaseFrom.set(hold.steady.get());
  hold.phase.set(HOLD_IDLE);
  if (height !== undefined) hold.steady.set(height);
  hold.release.set(1);
  hold.release.timing(0, keyboardTiming());
  return true;
}

/** The timing of a slide of the keyboard's space: none under reduced motion or without a soft keyboard. */
export function keyboardTiming(duration = HOLD_RELEASE_MS): Timing {
  return { duration: keyboard.isTracked() && !reduceMotion.getSnapshot() ? duration : 0 };
}

/** The height that a spacer covers. */
export function heldCoverage(
  phase: number,
  live: number,
  steady: number,
  releaseFrom: number,
  release: number,
): number {
  return phase === HOLD_IDLE ? live + (releaseFrom - live) * release : steady;
}

/** The hold after a movement of the keyboard has ended at `height`. */
export function settleHold(phase: number, steady: number, height: number): { phase: number; steady: number } {
  const follows = phase === HOLD_IDLE || (phase === HOLD_RELEASING && height > HOLD_TOLERANCE);
  return follows ? { phase: HOLD_IDLE, steady: height } : { phase, steady };
}

/** Only a keyboard that was there and went away is waited for. */
export function phaseOnMenuClose(steady: number, keyboardMoved: boolean): number {
  return steady > HOLD_TOLERANCE && keyboardMoved ? HOLD_RELEASING : HOLD_IDLE;
}
