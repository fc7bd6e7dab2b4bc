// A browser knows no kinds of impact, only lengths: milliseconds of vibration and of pause in turn.
const PATTERNS = {
  tap: [10],
  selection: [6],
  press: [20],
  send: [12],
  success: [12, 60, 18],
  warning: [20, 80, 20],
  error: [24, 50, 24, 50, 32],
} satisfies Record<string, number[]>;

export type HapticCue = keyof typeof PATTERNS;

/** Plays the cue where the device can; silent everywhere else. */
export function playHaptic(cue: HapticCue): void {
  try {
    // Before the first touch the browser refuses, and complains in the console.
    if (navigator.userActivation?.hasBeenActive !== false) navigator.vibrate?.(PATTERNS[cue]);
  } catch {
    // A cue is never worth an error.
  }
}
