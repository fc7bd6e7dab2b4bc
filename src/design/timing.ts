/** Milliseconds. */
export const durations = {
  quick: 140,
  standard: 200,
  enter: 220,
  arrival: 240,
  message: 420,
  stagger: 35,
} as const;

/** Maps a progress from 0 to 1 to the eased progress; `css` is the same curve for stylesheets and Web Animations. */
export interface Easing {
  (progress: number): number;
  readonly css: string;
}

const BISECTION_STEPS = 24;

function coordinate(first: number, second: number, t: number): number {
  return 3 * (1 - t) * t * ((1 - t) * first + t * second) + t ** 3;
}

/** The timing curve from (0, 0) to (1, 1) with these two control points. */
export function cubicBezier(x1: number, y1: number, x2: number, y2: number): Easing {
  const ease = (progress: number) => {
    if (progress <= 0) return 0;
    if (progress >= 1) return 1;
    let low = 0;
    let high = 1;
    for (let step = 0; step < BISECTION_STEPS; step++) {
      const middle = (low + high) / 2;
      if (coordinate(x1, x2, middle) < progress) low = middle;
      else high = middle;
    }
    return coordinate(y1, y2, (low + high) / 2);
  };
  return Object.assign(ease, { css: `cubic-bezier(${x1}, ${y1}, ${x2}, ${y2})` });
}

export const easeOut = cubicBezier(0.2, 0, 0, 1);
export const easeMessage = cubicBezier(0.16, 1, 0.3, 1);

/** Damped just above critical, so that nothing overshoots when it settles. */
export const settleSpring = { stiffness: 320, mass: 1, damping: 36 } as const;

/** How far an entering view travels upward. */
export const RISE = 10;

/** The scale from which an entering glass view grows. */
export const GLASS_ENTER_SCALE = 0.96;
