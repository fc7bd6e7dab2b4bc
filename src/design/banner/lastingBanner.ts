import { type RefObject, useLayoutEffect } from "react";
import { createStore } from "@/lib/store";
import { observeSize } from "@/platform/measure";

/** The lower edge of the banners that outlive their screen, from the top of the frame; 0 while there is none. */
export const lastingBannerEdge = createStore(0);

/** Two may stand at once, one over the other. */
const edges = new Map<HTMLElement, number>();
const showEdge = () => lastingBannerEdge.set(Math.max(0, ...edges.values()));

export function useLastingBannerEdge(
  card: RefObject<HTMLElement | null>,
  top: number,
  lasting: boolean,
): void {
  useLayoutEffect(() => {
    const element = card.current;
    if (!element || !lasting) return;
    const stop = observeSize(element, () => {
      edges.set(element, top + element.offsetHeight);
      showEdge();
    });
    return () => {
      stop();
      edges.delete(element);
      showEdge();
    };
  }, [card, top, lasting]);
}
