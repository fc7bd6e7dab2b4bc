import { useEffect, useState } from "react";
import { systemTimers } from "@/platform/timers";

const SLOW_AFTER_MS = 300;

/** Whether work has gone on for long enough to be shown. What is quick would only flicker. */
export function useSlow(working: boolean): boolean {
  const [slow, setSlow] = useState(false);
  useEffect(() => {
    if (working) return systemTimers.after(SLOW_AFTER_MS, () => setSlow(true));
    setSlow(false);
  }, [working]);
  return working && slow;
}
