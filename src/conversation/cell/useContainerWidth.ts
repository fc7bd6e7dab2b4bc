import { type RefCallback, useState } from "react";
import { useStore } from "@/lib/useStore";
import { observeSize } from "@/platform/measure";
import { frameSize } from "@/platform/window";

/** The width of the element whose `ref` is `onLayout`, and never more than the window's or the limit. */
export function useContainerWidth(limit?: number): { width: number; onLayout: RefCallback<HTMLElement> } {
  const windowWidth = useStore(frameSize, (size) => size.width);
  const [measured, setMeasured] = useState(Number.POSITIVE_INFINITY);
  const onLayout: RefCallback<HTMLElement> = (element) => {
    if (element) return observeSize(element, ({ width }) => width > 0 && setMeasured(width));
  };
  return { width: Math.min(measured, windowWidth, limit && limit > 0 ? limit : windowWidth), onLayout };
}
