import { cubicBezier } from "../timing";

/** The curve of every timed animation that names none. */
export const standardCurve = cubicBezier(0.455, 0.03, 0.515, 0.955);

/** Exactly 1 − (1 − t)³. */
export const easeOutCubic = cubicBezier(1 / 3, 1, 2 / 3, 1);
