/**
 * Limits a number to a range; if the bounds cross, highest wins.
 */
export const clamp = (value: number, lowest: number, highest: number): number =>
  Math.min(highest, Math.max(lowest, value));
