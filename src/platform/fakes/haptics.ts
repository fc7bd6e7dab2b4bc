/*
 * Collects the played cues in call order for a test to read.
 */
import type { HapticCue } from "../input/haptics";

export const fakeHaptics = { cues: [] as HapticCue[] };

export function playHaptic(cue: HapticCue): void {
  fakeHaptics.cues.push(cue);
}
