import { useEffect, useRef } from "react";
import { useLatestCallback } from "@/lib/useLatestCallback";
import { cancelPreviewWindow } from "./messageActionsModule";

/** Completes the arrival from a preview window once for each token, and ends that window when the token goes. */
export function usePreviewDestination(
  token: string | undefined,
  ready: boolean,
  onComplete: () => void,
): void {
  const completed = useRef(false);
  const complete = useLatestCallback(onComplete);
  useEffect(() => {
    if (token === undefined) return;
    completed.current = false;
    return () => void cancelPreviewWindow(token);
  }, [token]);
  useEffect(() => {
    if (token === undefined || !ready || completed.current) return;
    completed.current = true;
    complete();
  }, [token, ready, complete]);
}
