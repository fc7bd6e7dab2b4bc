import { useEffect, useState } from "react";
import { systemTimers } from "@/platform/timers";

export const MOMENT_MS = 2500;

/** Steps from 0 to the last of `count` moments and stays there; under reduced motion it is the last at once. */
export function useMoments(count: number, reduceMotion: boolean): number {
  const [counter, setCounter] = useState(0);
  const last = count - 1;
  useEffect(() => {
    if (reduceMotion || counter >= last) return;
    return systemTimers.after(MOMENT_MS, () => setCounter(counter + 1));
  }, [counter, last, reduceMotion]);
  return reduceMotion ? last : Math.min(counter, last);
}
