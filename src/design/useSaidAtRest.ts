import { useEffect } from "react";
import { useLatestCallback } from "@/lib/useLatestCallback";
import { announce } from "@/platform/announce";
import { systemTimers } from "@/platform/timers";

const RESTS_MS = 1000;

/**
 * Has a screen reader say the text once `outcome` has stood for a moment, and not what typing or a search passes
 * through on the way. A null outcome is none. While the same one stands, a new text isn't said.
 */
export function useSaidAtRest(outcome: unknown, text: string): void {
  const say = useLatestCallback(() => announce(text));
  useEffect(() => (outcome === null ? undefined : systemTimers.after(RESTS_MS, say)), [outcome, say]);
}
