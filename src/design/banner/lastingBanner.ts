import { type RefObject, useLayoutEffect } from "react";
import { createStore } from "@/lib/store";
import { observeSize } from "@/platform/measure";

/** The lower edge of a banner that outlives its screen, from the top of the frame; 0 while there is none. */
export const lastingBannerEdge = createStore(0);

export function useLastingBannerEdge(
  card: RefObject<HTMLElement | null>,
  top: number,
  lasting: boolean,
): void {
  useLayoutEffect(() => {
    const element = card.current;
    if (!element || !lasting) return;
    const stop = observeSize(element, () => lastingBannerEdge.set(top + element.offsetHeight));
    return () => {
      stop();
      lastingBannerEdge.set(0);
    };
  }, [card, top, lasting]);
}
