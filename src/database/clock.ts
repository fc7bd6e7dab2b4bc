export interface Clock {
  /** Whole milliseconds since the epoch. */
  now(): number;
  /** No true time is earlier. A clock that says so was never set, or was lost with an empty battery. */
  readonly earliest: number;
}

const GREATEST_LEAD_MS = 1000;

/**
 * Browsers round their clock, so neighbouring messages would share a time and their random ids would
 * shuffle them. This clock keeps rising while the wall clock stands still or lags by less than a
 * second; after a greater jump back it follows the wall clock.
 */
export function createRisingClock(wallClock: () => number, earliest = 0): Clock {
  let last = Number.NEGATIVE_INFINITY;
  let lastWall = last;
  return {
    earliest,
    now() {
      const wall = wallClock();
      // This clock may be ahead only because it was read often, and then the wall clock hasn't jumped.
      const jumpedBack = wall < lastWall && last - wall >= GREATEST_LEAD_MS;
      last = jumpedBack ? wall : Math.max(wall, last + 1);
      lastWall = wall;
      return last;
    },
  };
}

/** The benchmarks open notebooks outside a build. */
const buildDay = typeof __BUILD_DAY__ === "undefined" ? 0 : __BUILD_DAY__;

export const systemClock: Clock = createRisingClock(() => Date.now(), buildDay);
