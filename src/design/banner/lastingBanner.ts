import { type RefObject, useLayoutEffect, useState } from "react";
import { createStore } from "@/lib/store";
import { useStore } from "@/lib/useStore";
import { observeSize } from "@/platform/measure";
import { isDayLong } from "./banners";

/** The lower edge of the banners that outlive their screen, from the top of the frame; 0 while there is none. */
export const lastingBannerEdge = createStore(0);

/** The same of those alone that stay all day. */
export const dayLongBannerEdge = createStore(0);

/** Two may stand at once, one over the other. */
const edges = new Map<HTMLElement, { edge: number; dayLong: boolean }>();

function showEdges(): void {
  const all = [...edges.values()];
  const lowest = (some: typeof all) => Math.max(0, ...some.map(({ edge }) => edge));
  lastingBannerEdge.set(lowest(all));
  dayLongBannerEdge.set(lowest(all.filter(({ dayLong }) => dayLong)));
}

export function useLastingBannerEdge(
  card: RefObject<HTMLElement | null>,
  top: number,
  lasting: boolean,
  lifetimeMs: number,
): void {
  const dayLong = isDayLong(lifetimeMs);
  useLayoutEffect(() => {
    const element = card.current;
    if (!element || !lasting) return;
    const stop = observeSize(element, () => {
      edges.set(element, { edge: top + element.offsetHeight, dayLong });
      showEdges();
    });
    return () => {
      stop();
      edges.delete(element);
      showEdges();
    };
  }, [card, top, lasting, dayLong]);
}

/** What those that stay all day have covered at most since the caller came. Given back, the room would move what lies below. */
export function useDayLongBannerRoom(): number {
  const edge = useStore(dayLongBannerEdge);
  const [room, setRoom] = useState(edge);
  if (edge > room) setRoom(edge);
  return room;
}
