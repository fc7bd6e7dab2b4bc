const COMMIT_DISTANCE = 28;
const FLING_DISTANCE = 18;
const FLING_VELOCITY = 700;
const RUBBER_BAND = 0.3;
const MAX_DISPLACEMENT = 24;

/** Distances and velocities count downwards. */
export function shouldDismissPull(translation: number, velocity: number, completed: boolean): boolean {
  if (!completed || velocity < 0) return false;
  return translation >= COMMIT_DISTANCE || (translation >= FLING_DISTANCE && velocity >= FLING_VELOCITY);
}

/** How far the composer follows a finger: only down while it is open, only up while it is closed. */
export function pullDisplacement(translation: number, closed: boolean): number {
  const pull = translation * RUBBER_BAND;
  const [least, most] = closed ? [-MAX_DISPLACEMENT, 0] : [0, MAX_DISPLACEMENT];
  return Math.min(Math.max(pull, least), most);
}
