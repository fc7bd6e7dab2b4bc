import { useEffect } from "react";
import { recordHomeFirstContent } from "@/diagnostics/performanceProbes";
import { endTransition } from "@/diagnostics/transitionProbes";
import type { FilterCounts } from "./views";

/** Tells the header how many conversations each filter holds, and the diagnostics that the start has ended. */
export function useListReports(
  loaded: boolean,
  { all, pinned, archived }: FilterCounts,
  onCountsChange: (counts: FilterCounts) => void,
): void {
  useEffect(() => {
    if (!loaded) return;
    onCountsChange({ all, pinned, archived });
    recordHomeFirstContent(all + archived);
    endTransition("cold_start");
  }, [loaded, all, pinned, archived, onCountsChange]);
}
