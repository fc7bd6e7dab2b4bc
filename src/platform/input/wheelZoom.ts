import { listen } from "@/lib/listen";
import { type Point, pointInFrame } from "../measure";

/** A mouse's notch is about 100 and a trackpad's step about 5; neither should leap. */
const LARGEST_DELTA = 25;

/**
 * Zooms by the wheel with Ctrl, in place of the browser's own zoom; a trackpad's pinch arrives in the same way.
 * Each step is a factor, and a point in the frame's coordinates. Returns a function that detaches it.
 */
export function attachWheelZoom(
  element: HTMLElement,
  onStep: (factor: number, at: Point) => void,
): () => void {
  const zoom = (event: WheelEvent) => {
    if (!event.ctrlKey) return;
    event.preventDefault();
    const delta = Math.min(Math.max(event.deltaY, -LARGEST_DELTA), LARGEST_DELTA);
    onStep(Math.exp(-delta / 100), pointInFrame(event));
  };
  return listen(element, "wheel", zoom, { passive: false });
}
