import { type RefObject, useLayoutEffect, useState } from "react";
import { listen, together } from "@/lib/listen";
import { useStore } from "@/lib/useStore";
import { keyboard } from "@/platform/keyboard/keyboard";
import { laidOutBottom } from "@/platform/measure";
import { safeAreaInsets } from "@/platform/window";
import { size, spacing } from "../theme/tokens";
import { screenAtRest } from "./banners";

/** One row of buttons. It also holds for the screen that a banner meets after a navigation. */
const USUAL_HEADER = size.touchMin + 2 * spacing.sm;

/** The lower edge of the headers that can be reached beside an element, from the top of its parent. */
function headerEdge({ offsetParent: frame }: HTMLElement): number {
  if (!frame) return 0;
  const { top, height } = frame.getBoundingClientRect();
  const isHigh = (edge: number) => edge < height / 3;
  const edges = [...frame.querySelectorAll<HTMLElement>("header:not([inert] *)")].map((header) => {
    // A card may still glide back into place with it. Only the wide search rests where the keyboard has lifted it.
    const edge = laidOutBottom(header, frame);
    return edge !== null && isHigh(edge) ? edge : header.getBoundingClientRect().bottom - top;
  });
  return Math.max(0, ...edges.filter(isHigh));
}

/** Where a banner stands: below the screen's header, whose buttons stay free. A taller one must be a `header`. */
export function useBannerTop(card: RefObject<HTMLElement | null>): number {
  const safeTop = useStore(safeAreaInsets, (insets) => insets.top);
  const [measured, setMeasured] = useState(0);
  useLayoutEffect(() => {
    const position = card.current?.parentElement;
    if (!position) return;
    const measure = () => {
      // One that makes way for a search keeps its place, and with it that of the rows which the search covers.
      if (getComputedStyle(position).visibility !== "hidden") setMeasured(headerEdge(position));
    };
    measure();
    return together(
      screenAtRest.subscribe(measure),
      // One that had made way can be pressed again.
      listen(card.current, "animationstart", measure),
      // It moves the header of the wide search.
      keyboard.subscribe(({ type }) => (type === "didShow" || type === "didHide") && measure()),
    );
  }, [card]);
  return Math.max(safeTop + USUAL_HEADER, measured) + spacing.xs;
}
