import { listen } from "@/lib/listen";

const STEP_PAUSE_MS = 250;
/** A touchpad sends a swipe's turns closer together, also those that go on after the fingers have left it. */
const GAP_MS = 50;
const LEAST_TURN = 4;

/**
 * Turns the wheel over the element into single steps: 1 forwards, -1 back. A touchpad's swipe is one step. A
 * sideways turn is left to an element that scrolls by itself. Returns a function that detaches it.
 */
export function attachWheelSteps(element: HTMLElement, onStep: (step: 1 | -1) => void): () => void {
  let steppedAt = Number.NEGATIVE_INFINITY;
  let turnedAt = Number.NEGATIVE_INFINITY;
  let due = false;
  function onWheel(event: WheelEvent): void {
    const sideways = Math.abs(event.deltaX) > Math.abs(event.deltaY);
    if (event.ctrlKey || (sideways && /auto|scroll/.test(getComputedStyle(element).overflowX))) return;
    event.preventDefault();
    const now = event.timeStamp;
    if (now - turnedAt > GAP_MS && now - steppedAt > STEP_PAUSE_MS) due = true;
    turnedAt = now;
    const turn = sideways ? event.deltaX : event.deltaY;
    const slight = event.deltaMode === event.DOM_DELTA_PIXEL && Math.abs(turn) < LEAST_TURN;
    if (slight || !due) return;
    due = false;
    steppedAt = now;
    onStep(turn > 0 ? 1 : -1);
  }
  return listen<WheelEvent>(element, "wheel", onWheel, { passive: false });
}
