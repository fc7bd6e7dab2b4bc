import { clamp } from "@/lib/clamp";

const FLING_SPEED = 550;

/** By how many pages a released swipe turns, one at the most: a fling decides by its direction, else the distance. */
export function pageTurn(translation: number, velocity: number, step: number): number {
  if (Math.abs(velocity) > FLING_SPEED) return velocity > 0 ? -1 : 1;
  return clamp(Math.round(-translation / step), -1, 1);
}

/** With Alt or Cmd these keys are the browser's way back and forward. */
export function pageTurnOfKey({
  key,
  altKey,
  metaKey,
}: Pick<KeyboardEvent, "key" | "altKey" | "metaKey">): number {
  if (altKey || metaKey) return 0;
  return Number(key === "ArrowRight") - Number(key === "ArrowLeft");
}
