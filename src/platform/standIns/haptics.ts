/*
 * Plays nothing: each cue is added to a shared array.
 */
import type { HapticCue } from "../haptics";

export const hapticsStandIn = { cues: [] as HapticCue[] };

export function playHaptic(cue: HapticCue): void {
  hapticsStandIn.cues.push(cue);
}
