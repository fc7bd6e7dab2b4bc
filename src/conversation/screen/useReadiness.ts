import { useEffect, useEffectEvent, useState } from "react";
import { systemTimers } from "@/platform/timers";

const CHROME_TIMEOUT_MS = 1500;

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
  const [timedOut, setTimedOut] = useState(false);
  useEffect(
    () => (asked ? systemTimers.after(CHROME_TIMEOUT_MS, () => setTimedOut(true)) : undefined),
    [asked],
  );

  const [ready, setReady] = useState(false);
  if (!ready && asked && contentReady && (chromeReady || timedOut)) setReady(true);

  const report = useEffectEvent(() => onReady?.());
  useEffect(() => {
    if (ready) report();
  }, [ready]);
}
