import { listen } from "@/lib/listen";

/** A touchpad goes on sending ever smaller turns long after the fingers have left it. */
const STEP_PAUSE_MS = 250;
const LEAST_TURN = 4;

/**
 * Turns the wheel over the element into single steps: 1 forwards, -1 back. A sideways turn is left to an
 * element that scrolls by itself. Returns a function that detaches it.
 */
export function attachWheelSteps(element: HTMLElement, onStep: (step: 1 | -1) => void): () => void {
  let steppedAt = Number.NEGATIVE_INFINITY;
  let lastTurn = 0;
  function onWheel(event: WheelEvent): void {
    const sideways = Math.abs(event.deltaX) > Math.abs(event.deltaY);
    if (event.ctrlKey || (sideways && element.scrollWidth > element.clientWidth)) return;
    event.preventDefault();
    const turn = sideways ? event.deltaX : event.deltaY;
    const sinceStep = event.timeStamp - steppedAt;
    const fading = Math.abs(turn) < lastTurn && sinceStep < 4 * STEP_PAUSE_MS;
    lastTurn = Math.abs(turn);
    const slight = event.deltaMode === event.DOM_DELTA_PIXEL && lastTurn < LEAST_TURN;
    if (slight || fading || sinceStep < STEP_PAUSE_MS) return;
    steppedAt = event.timeStamp;
    onStep(turn > 0 ? 1 : -1);
  }
  return listen<WheelEvent>(element, "wheel", onWheel, { passive: false });
}
