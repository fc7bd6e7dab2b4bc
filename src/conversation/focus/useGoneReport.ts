import { useEffect } from "react";
import { useLatestCallback } from "@/lib/useLatestCallback";

/** Calls the newest `onGone` once each time that `gone` turns true. */
export function useGoneReport(gone: boolean, onGone: () => void): void {
  const report = useLatestCallback(onGone);
  useEffect(() => {
    if (gone) report();
  }, [gone, report]);
}
