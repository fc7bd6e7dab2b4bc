export interface Spring {
  stiffness: number;
  mass: number;
  damping: number;
}

/**
 * A spring's distance from its rest after some seconds, given its distance and speed at the start.
 * Solved exactly, so that a late frame lands where it should.
 */
export function springCurve({ stiffness, mass, damping }: Spring, distance: number, speed: number) {
  const decay = damping / (2 * mass);
  const discriminant = decay ** 2 - stiffness / mass;
  const rate = Math.sqrt(Math.abs(discriminant));
  const push = speed + decay * distance;
  return (seconds: number): number => {
    const envelope = Math.exp(-decay * seconds);
    if (rate < 1e-6) return envelope * (distance + push * seconds);
    if (discriminant < 0) {
      return envelope * (distance * Math.cos(rate * seconds) + (push / rate) * Math.sin(rate * seconds));
    }
    const slow = ((distance + push / rate) / 2) * Math.exp((rate - decay) * seconds);
    const fast = ((distance - push / rate) / 2) * Math.exp(-(rate + decay) * seconds);
    return slow + fast;
  };
}

const STEP_MS = 8;
const LONGEST_MS = 10_000;
const REST_SHARE = 0.001;

/** When the curve has come to rest: within a thousandth of its widest swing, or with `clamped` at its first crossing. */
export function restTimeMs(curve: (seconds: number) => number, clamped: boolean): number {
  const start = curve(0);
  let widest = Math.abs(start);
  let lastAway = 0;
  for (let ms = STEP_MS; ms < LONGEST_MS; ms += STEP_MS) {
    const distance = curve(ms / 1000);
    if (clamped && distance * start < 0) return ms - STEP_MS;
    widest = Math.max(widest, Math.abs(distance));
    if (Math.abs(distance) > widest * REST_SHARE) lastAway = ms;
  }
  return lastAway;
}
