import { useEffect, useRef } from "react";
import { countRender } from "./performanceProbes";

/** Counts "chg_" + key for every input that differs from the previous committed render. */
export function useChangeCauses(inputs: Readonly<Record<string, unknown>>): void {
  const previous = useRef<typeof inputs | null>(null);
  useEffect(() => {
    const before = previous.current;
    previous.current = inputs;
    if (!before) return;
    for (const key of Object.keys(inputs)) {
      if (!Object.is(inputs[key], before[key])) countRender(`chg_${key}`);
    }
  });
}
