import { useEffect } from "react";
import { screensCovered } from "@/design/layers/layerStack";
import { useStore } from "@/lib/useStore";
import type { ScreenSelection } from "./useScreenSelection";

/**
 * Opens the preview of an undone combination with the words that were written into it. Undone in a focus, under the
 * viewer or in the info pages, they come once that has closed.
 */
export function useReturnedWords({ returned, reopen }: ScreenSelection, timelineInFront: boolean): void {
  const isBare = useStore(screensCovered, (covered) => returned > 0 && !covered);
  const isFree = isBare && timelineInFront;
  useEffect(() => {
    if (!isFree) return;
    let here = true;
    // Where its code can't be read, the text waits.
    reopen(() => here).catch(() => {});
    return () => {
      here = false;
    };
  }, [returned, isFree, reopen]);
}
