import { useEffect, useState } from "react";
import { listen, together } from "@/lib/listen";
import { useLatestCallback } from "@/lib/useLatestCallback";
import { claimPress, observePointer } from "@/platform/input/pointers";
import type { Point } from "@/platform/measure";

export interface Drag {
  /** `by` is the whole way since the touch came down: adding up small moves would drift at a limit. */
  onMove(by: Point): void;
  onEnd?(released: boolean): void;
}

/**
 * A ref for an element that takes a touch at once and keeps it. `onDown` is given the place within the element,
 * and answers who follows this drag. The element's style needs `touch-action: none`.
 */
export function useDrag(onDown: (at: Point) => Drag | null): (element: HTMLElement | null) => void {
  const [element, attach] = useState<HTMLElement | null>(null);
  const begin = useLatestCallback(onDown);
  useEffect(() => {
    if (!element) return;
    const stopDrags = observePointer(element, (down) => {
      const { left, top } = element.getBoundingClientRect();
      const drag = claimPress(down) && begin({ x: down.clientX - left, y: down.clientY - top });
      if (!drag) return null;
      return {
        onMove: ({ clientX, clientY }) =>
          drag.onMove({ x: clientX - down.clientX, y: clientY - down.clientY }),
        onUp: () => drag.onEnd?.(true),
        onCancel: () => drag.onEnd?.(false),
      };
    });
    // Chromium takes a quick drag for a fling, although nothing may scroll, and the next tap only for its end.
    const stopFlings = listen(element, "touchstart", (event) => event.preventDefault(), { passive: false });
    return together(stopDrags, stopFlings);
  }, [element, begin]);
  return attach;
}

const ARROWS = new Map<string, Point>([
  ["ArrowLeft", { x: -1, y: 0 }],
  ["ArrowRight", { x: 1, y: 0 }],
  ["ArrowUp", { x: 0, y: -1 }],
  ["ArrowDown", { x: 0, y: 1 }],
]);

/** The keyboard's drag: one step in an arrow's direction, ten with Shift. */
export function onArrowKey(step: (by: Point) => void) {
  return (event: { key: string; shiftKey: boolean; preventDefault(): void }): void => {
    const direction = ARROWS.get(event.key);
    if (!direction) return;
    event.preventDefault();
    const steps = event.shiftKey ? 10 : 1;
    step({ x: direction.x * steps, y: direction.y * steps });
  };
}
