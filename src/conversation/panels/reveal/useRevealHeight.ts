import { useLayoutEffect, useSyncExternalStore } from "react";
import { useAnimatedValue } from "@/design/animation/useAnimatedValue";
import { durations, easeOut } from "@/design/timing";

/** The height to draw now: it glides from one target to the next, but jumps from and to nothing. */
export function useRevealHeight(target: number, animate: boolean): number {
  const height = useAnimatedValue(target);
  useLayoutEffect(() => {
    if (!animate || target <= 0 || height.get() <= 0 || height.get() === target) height.set(target);
    else height.timing(target, { duration: durations.standard, easing: easeOut });
  }, [height, target, animate]);
  return useSyncExternalStore(height.subscribe, () => Math.round(height.get()));
}
