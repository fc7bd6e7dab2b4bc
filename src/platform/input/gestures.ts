import { listen, together } from "@/lib/listen";
import { beginInteraction } from "../idle";
import { type Point, pointInFrame } from "../measure";
import { fingerScrolls } from "./fingerScroll";
import { judgePan, type PanRule, type PanVerdict, velocityOf, withSample } from "./panRules";
import { claimPress, observePointer, type PointerFollower } from "./pointers";

export interface Pan {
  /** Where the press began, in the frame's coordinates. */
  origin: Point;
  /** The distance from the origin. */
  dx: number;
  dy: number;
  /** Pixels a second over the last 100 ms. */
  velocityX: number;
  velocityY: number;
}

export interface PanOptions extends PanRule {
  /** Asked at the press; false leaves this press alone. */
  accepts?(down: PointerEvent): boolean;
  /** Decides at every move before the start. `verdict` is what the rule alone would decide. */
  judge?(pan: Pan, verdict: PanVerdict): PanVerdict;
  /** What the browser may still do with a finger. By default it scrolls across the axis only. */
  touchAction?: string;
  onStart?(pan: Pan): void;
  onMove?(pan: Pan): void;
  /** The pointer was released. Every start is followed by exactly one of `onEnd` and `onCancel`. */
  onEnd?(pan: Pan): void;
  /** The pan was taken away or detached: go back, commit nothing. */
  onCancel?(pan: Pan): void;
}

function capturePointer(element: HTMLElement, pointerId: number): void {
  try {
    element.setPointerCapture(pointerId);
  } catch {
    // The pointer is already gone; the document gets its last event anyway.
  }
}

/**
 * Chromium takes a quick swipe for a fling also where `touch-action` forbids it, and the next tap would only end
 * that. Listening from the start of a pan on leaves scrolling as quick as it was.
 */
function preventFling(element: HTMLElement): () => void {
  const prevent = (event: TouchEvent) => event.touches.length === 1 && event.preventDefault();
  return listen(element, "touchmove", prevent, { passive: false });
}

function followPan(element: HTMLElement, down: PointerEvent, options: PanOptions): PointerFollower {
  let pan: Pan = { origin: pointInFrame(down), dx: 0, dy: 0, velocityX: 0, velocityY: 0 };
  let samples = [{ x: 0, y: 0, time: down.timeStamp }];
  let verdict: PanVerdict = "wait";
  let endInteraction = () => {};

  const advance = (event: PointerEvent) => {
    const dx = event.clientX - down.clientX;
    const dy = event.clientY - down.clientY;
    samples = withSample(samples, { x: dx, y: dy, time: event.timeStamp });
    pan = { origin: pan.origin, dx, dy, ...velocityOf(samples) };
  };
  const scrolls = () =>
    down.pointerType !== "mouse" &&
    fingerScrolls(element, down.target as Element, options.axis, options.axis === "x" ? pan.dx : pan.dy);
  const tryToStart = () => {
    const ruled = judgePan(options, pan.dx, pan.dy);
    verdict = options.judge?.(pan, ruled) ?? ruled;
    if (verdict === "start" && (scrolls() || !claimPress(down))) verdict = "fail";
    if (verdict !== "start") return;
    capturePointer(element, down.pointerId);
    // A mouse has begun to select text on its way to the start distance.
    if (down.pointerType === "mouse" && !element.ownerDocument.activeElement?.matches(":read-write")) {
      element.ownerDocument.getSelection()?.removeAllRanges();
    }
    const [along, across] = options.axis === "x" ? [pan.dx, pan.dy] : [pan.dy, pan.dx];
    const mayScroll = options.touchAction !== "none" && Math.abs(along) <= Math.abs(across);
    endInteraction = together(beginInteraction(), mayScroll ? () => {} : preventFling(element));
    options.onStart?.(pan);
  };

  return {
    onMove(event) {
      advance(event);
      if (verdict === "wait") tryToStart();
      if (verdict === "start") options.onMove?.(pan);
    },
    onUp(event) {
      advance(event);
      endInteraction();
      if (verdict === "start") options.onEnd?.(pan);
    },
    onCancel() {
      endInteraction();
      if (verdict === "start") options.onCancel?.(pan);
    },
  };
}

/**
 * Recognises a drag along one axis, by finger or mouse. Returns a function that detaches it. Of the gestures under one press
 * the first to start wins, the innermost on a tie. None starts where the finger scrolls something inside the element.
 * A scrolling box that is to leave the axis to the pan needs the same `touch-action` in its own style: the browser
 * doesn't look past it.
 */
export function attachPan(element: HTMLElement, options: PanOptions): () => void {
  const touchActionBefore = element.style.touchAction;
  element.style.touchAction = options.touchAction ?? `${options.axis === "x" ? "pan-y" : "pan-x"} pinch-zoom`;
  const stop = observePointer(element, (down) =>
    options.accepts?.(down) === false ? null : followPan(element, down, options),
  );
  return () => {
    stop();
    element.style.touchAction = touchActionBefore;
  };
}

export const LONG_PRESS_MS = 350;
