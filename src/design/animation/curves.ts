import { cubicBezier } from "../timing";

/** The curve of every timed animation that names none. */
export const standardCurve = cubicBezier(0.455, 0.03, 0.515, 0.955);

/** Exactly 1 − (1 − t)³. */
export const easeOutCubic = cubicBezier(1 / 3, 1, 2 / 3, 1);

/** Maps `value` along the line through the pairs of `input` (ascending) and `output`, held at both ends. */
export function interpolate(value: number, input: readonly number[], output: readonly number[]): number {
  const next = input.findIndex((stop) => value < stop);
  const [x0, x1, y0, y1] = [input[next - 1], input[next], output[next - 1], output[next]];
  if (x0 === undefined || x1 === undefined || y0 === undefined || y1 === undefined) {
    return output.at(next) ?? value;
  }
  return y0 + ((y1 - y0) * (value - x0)) / (x1 - x0);
}
