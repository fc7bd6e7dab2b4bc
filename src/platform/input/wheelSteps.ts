import { listen } from "@/lib/listen";
import { createSwipeStarts } from "./wheelRules";

/**
 * Turns the wheel over the element into single steps: 1 forwards, -1 back. A touchpad's swipe is one step, and so
 * is a mouse wheel's notch. A sideways turn is left to an element that scrolls by itself. Returns a function that
 * detaches it.
 */
export function attachWheelSteps(element: HTMLElement, onStep: (step: 1 | -1) => void): () => void {
  const startsSwipe = createSwipeStarts();
  function onWheel(event: WheelEvent): void {
    const sideways = Math.abs(event.deltaX) > Math.abs(event.deltaY);
    if (event.ctrlKey || (sideways && /auto|scroll/.test(getComputedStyle(element).overflowX))) return;
    event.preventDefault();
    const turn = sideways ? event.deltaX : event.deltaY;
    if (startsSwipe(event.timeStamp, Math.abs(turn))) onStep(turn > 0 ? 1 : -1);
  }
  return listen<WheelEvent>(element, "wheel", onWheel, { passive: false });
}
