import { useEffect, useEffectEvent, useState } from "react";
import { systemTimers } from "@/platform/timers";

const PATIENCE_MS = 1500;

interface Readiness {
  /** The conversation's record and its timeline: waited for however long they take. */
  contentReady: boolean;
  /** The header, the dock and the tags: waited for at most a second and a half. */
  chromeReady: boolean;
  onReady: (() => void) | undefined;
}

/** Calls `onReady` once, when the screen can be shown without anything moving afterwards. */
export function useReadiness({ contentReady, chromeReady, onReady }: Readiness): void {
  const asked = onReady !== undefined;
  const [impatient, setImpatient] = useState(false);
  useEffect(() => (asked ? systemTimers.after(PATIENCE_MS, () => setImpatient(true)) : undefined), [asked]);

  const [ready, setReady] = useState(false);
  if (!ready && asked && contentReady && (chromeReady || impatient)) setReady(true);

  const report = useEffectEvent(() => onReady?.());
  useEffect(() => {
    if (ready) report();
  }, [ready]);
}
