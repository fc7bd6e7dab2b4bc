import { listen } from "@/lib/listen";
import { beginInteraction } from "../idle";
import { type Point, pointInFrame } from "../measure";
import type { Pan, PanOptions } from "./gestures";
import { velocityOf, withSample } from "./panRules";
import { claimPress } from "./pointers";

export interface FreePanOptions
  extends Pick<PanOptions, "accepts" | "onStart" | "onMove" | "onEnd" | "onCancel"> {
  /** The pan starts beyond this distance in any direction; with 0, at the press itself. */
  startDistance: number;
}

const placeOf = (event: PointerEvent): Point => ({ x: event.clientX, y: event.clientY });

/** Follows the pointers of one pan until the last has left. Returns a function that cancels it. */
function followPointers(element: HTMLElement, down: PointerEvent, options: FreePanOptions): () => void {
  const pointers = new Map([[down.pointerId, placeOf(down)]]);
  let pan: Pan = { origin: pointInFrame(down), dx: 0, dy: 0, velocityX: 0, velocityY: 0 };
  let samples = [{ x: 0, y: 0, time: down.timeStamp }];
  let severalFingers = false;
  let endInteraction: (() => void) | null = null;

  const finish = (report: "onEnd" | "onCancel") => {
    stopFollowing();
    if (!endInteraction) return;
    endInteraction();
    endInteraction = null;
    options[report]?.(pan);
  };
  const start = () => {
    // With several fingers a pinch has claimed the press, and both go on side by side.
    if (!claimPress(down) && !severalFingers) return stopFollowing();
    endInteraction = beginInteraction();
    options.onStart?.(pan);
  };
  const advance = (event: PointerEvent, from: Point) => {
    // The middle of all fingers moves by each one's share, so a finger that comes or goes makes no jump.
    const dx = pan.dx + (event.clientX - from.x) / pointers.size;
    const dy = pan.dy + (event.clientY - from.y) / pointers.size;
    pointers.set(event.pointerId, placeOf(event));
    samples = withSample(samples, { x: dx, y: dy, time: event.timeStamp });
    pan = { origin: pan.origin, dx, dy, ...velocityOf(samples) };
  };
  const follow = (event: PointerEvent) => {
    const from = pointers.get(event.pointerId);
    if (event.type === "pointerdown") {
      if (event.isPrimary || !element.contains(event.target as Node)) return;
      severalFingers = true;
      pointers.set(event.pointerId, placeOf(event));
    } else if (from && event.type === "pointercancel") {
      finish("onCancel");
    } else if (from && event.type === "pointerup") {
      advance(event, from);
      pointers.delete(event.pointerId);
      if (pointers.size === 0) finish("onEnd");
    } else if (from) {
      advance(event, from);
      if (!endInteraction && Math.hypot(pan.dx, pan.dy) > options.startDistance) start();
      if (endInteraction) options.onMove?.(pan);
    }
  };
  const types = ["pointerdown", "pointermove", "pointerup", "pointercancel"];
  const stopFollowing = listen(element.ownerDocument, types, follow, { capture: true });
  if (options.startDistance === 0) start();
  return () => finish("onCancel");
}

/**
 * Recognises a drag in any direction, by the mouse or by any number of fingers, whose middle it follows. The
 * element's own style needs `touch-action: none`. Returns a function that detaches it.
 */
export function attachFreePan(element: HTMLElement, options: FreePanOptions): () => void {
  let cancel = () => {};
  const stopPresses = listen<PointerEvent>(element, "pointerdown", (down) => {
    if (!down.isPrimary || down.button !== 0) return;
    cancel();
    if (options.accepts?.(down) !== false) cancel = followPointers(element, down, options);
  });
  return () => {
    stopPresses();
    cancel();
  };
}
