import { listen } from "@/lib/listen";
import type { Point } from "../measure";

const STEP = 1.25;
const FACTORS: Record<string, number> = { "+": STEP, "=": STEP, "-": 1 / STEP };
const ARROWS: Record<string, Point> = {
  ArrowLeft: { x: -1, y: 0 },
  ArrowRight: { x: 1, y: 0 },
  ArrowUp: { x: 0, y: -1 },
  ArrowDown: { x: 0, y: 1 },
};

/**
 * Zooms by the plus and minus keys, wherever in the element's layer the focus is. Other listeners get an arrow key
 * unless `onArrow` answers true. Returns a function that detaches it.
 */
export function attachKeyZoom(
  element: HTMLElement,
  onStep: (factor: number) => void,
  onArrow?: (direction: Point) => boolean,
): () => void {
  function take(event: KeyboardEvent) {
    const { target, key } = event;
    // With Ctrl the keys are the browser's own zoom.
    if (event.ctrlKey || event.metaKey || event.altKey || !(target instanceof Element)) return;
    if (target.closest("[popover]") !== element.closest("[popover]") || element.closest("[inert]")) return;
    if (target.matches("input, textarea, [contenteditable]")) return;
    const [factor, direction] = [FACTORS[key], ARROWS[key]];
    if (factor) onStep(factor);
    else if (!direction || !onArrow?.(direction)) return;
    event.preventDefault();
    event.stopPropagation();
  }
  // On the window, to come before the layer's own listener on the document.
  return listen(window, "keydown", take, { capture: true });
}
