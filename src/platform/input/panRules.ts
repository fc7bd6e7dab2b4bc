export type PanVerdict = "start" | "fail" | "wait";

export interface PanRule {
  axis: "x" | "y";
  /** Only towards the right or downwards (1), or only the other way (-1). Both when absent. */
  direction?: 1 | -1;
  /** The pan starts beyond this distance along the axis. */
  startDistance: number;
  /** It fails beyond this distance across the axis. Without one, it starts only while more along than across. */
  failDistance?: number;
}

/** What a press that has moved this far has become. */
export function judgePan(rule: PanRule, dx: number, dy: number): PanVerdict {
  const [along, across] = rule.axis === "x" ? [dx, Math.abs(dy)] : [dy, Math.abs(dx)];
  const progress = rule.direction ? along * rule.direction : Math.abs(along);
  const started = progress > rule.startDistance;
  if (rule.failDistance === undefined) return started && progress > across ? "start" : "wait";
  // A quick move passes both limits in one event; the direction that it mostly took decides.
  if (across > rule.failDistance && !(started && progress > across)) return "fail";
  return started ? "start" : "wait";
}

export interface PointerSample {
  x: number;
  y: number;
  time: number;
}

const VELOCITY_WINDOW_MS = 100;

/** The samples that still count for the velocity, the new one last. */
export function withSample(samples: readonly PointerSample[], sample: PointerSample): PointerSample[] {
  return [...samples.filter(({ time }) => sample.time - time <= VELOCITY_WINDOW_MS), sample];
}

/** Pixels a second over the samples; 0 for a pointer that has rested. */
export function velocityOf(samples: readonly PointerSample[]): { velocityX: number; velocityY: number } {
  const first = samples[0];
  const last = samples.at(-1);
  if (!first || !last || last.time <= first.time) return { velocityX: 0, velocityY: 0 };
  const seconds = (last.time - first.time) / 1000;
  return { velocityX: (last.x - first.x) / seconds, velocityY: (last.y - first.y) / seconds };
}
