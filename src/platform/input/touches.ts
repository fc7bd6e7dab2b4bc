import { listen, together } from "@/lib/listen";
import { beginInteraction } from "../idle";
import { type Point, pointInFrame } from "../measure";
import { claimPress, observePointer } from "./pointers";

/** Both in the frame's coordinates. */
export interface RawTouches {
  /** The fingers that are down after this event, anywhere on the screen. */
  touches: Point[];
  /** Those that came, moved or left with it. */
  changed: Point[];
}

export interface TouchObserver {
  onStart?(event: RawTouches): void;
  onMove?(event: RawTouches): void;
  onEnd?(event: RawTouches): void;
  onCancel?(event: RawTouches): void;
}

const HANDLERS = {
  touchstart: "onStart",
  touchmove: "onMove",
  touchend: "onEnd",
  touchcancel: "onCancel",
} as const;

/**
 * Observes every finger that comes down inside the element, without taking part in any gesture. Unlike pointer
 * events these go on while the browser scrolls. Returns a function that stops the observing.
 */
export function observeTouches(element: HTMLElement, observer: TouchObserver): () => void {
  const passive = { passive: true };
  const followed = new Map<EventTarget, () => void>();
  let lastEvent: TouchEvent | null = null;

  const stopFollowing = () => {
    for (const stop of followed.values()) stop();
    followed.clear();
  };
  const report = (event: TouchEvent) => {
    // An event passes every followed element on its way up.
    if (event === lastEvent) return;
    lastEvent = event;
    if (event.touches.length === 0) stopFollowing();
    observer[HANDLERS[event.type as keyof typeof HANDLERS]]?.({
      touches: Array.from(event.touches, pointInFrame),
      changed: Array.from(event.changedTouches, pointInFrame),
    });
  };
  const onTouchStart = (event: TouchEvent) => {
    // A finger's events keep going to where it came down, also once a list has removed that row.
    const target = event.target as EventTarget;
    if (!followed.has(target)) {
      followed.set(target, listen(target, ["touchmove", "touchend", "touchcancel"], report, passive));
    }
    report(event);
  };
  return together(listen(element, "touchstart", onTouchStart, { ...passive, capture: true }), stopFollowing);
}

export interface Pinch {
  /** The distance of the two fingers against their distance at the start. */
  scale: number;
  /** The point between them, in the frame's coordinates. */
  center: Point;
}

export interface PinchOptions {
  /** Asked when the second finger comes down; false leaves these fingers alone. */
  accepts?(): boolean;
  onStart?(pinch: Pinch): void;
  onMove?(pinch: Pinch): void;
  /** Fewer than two fingers are left. Every start is followed by exactly one of `onEnd` and `onCancel`. */
  onEnd?(pinch: Pinch): void;
  /** The fingers were taken away or the pinch was detached: go back, commit nothing. */
  onCancel?(pinch: Pinch): void;
}

function spanOf([a, b]: Point[]): { distance: number; center: Point } | null {
  if (!a || !b) return null;
  return { distance: Math.hypot(a.x - b.x, a.y - b.y), center: { x: (a.x + b.x) / 2, y: (a.y + b.y) / 2 } };
}

/**
 * Recognises a pinch of two fingers and keeps the browser from zooming the page meanwhile; the element's own
 * style needs a `touch-action` without `pinch-zoom`. Returns a function that detaches it.
 */
export function attachPinch(element: HTMLElement, options: PinchOptions): () => void {
  let running: { pinch: Pinch; distance: number; endInteraction(): void } | null = null;
  let firstPress: PointerEvent | null = null;

  const finish = (report: "onEnd" | "onCancel") => {
    const ended = running;
    running = null;
    ended?.endInteraction();
    if (ended) options[report]?.(ended.pinch);
  };
  const stopTouches = observeTouches(element, {
    onStart({ touches }) {
      const span = spanOf(touches);
      if (running || !span?.distance || options.accepts?.() === false) return;
      // The first finger is no longer a tap or a long press.
      if (firstPress) claimPress(firstPress);
      const pinch = { scale: 1, center: span.center };
      running = { pinch, distance: span.distance, endInteraction: beginInteraction() };
      options.onStart?.(pinch);
    },
    onMove({ touches }) {
      const span = spanOf(touches);
      if (!running || !span) return;
      running.pinch = { scale: span.distance / running.distance, center: span.center };
      options.onMove?.(running.pinch);
    },
    onEnd({ touches }) {
      const span = spanOf(touches);
      if (!span) finish("onEnd");
      // Another pair of fingers carries on from the same scale.
      else if (running && span.distance) running.distance = span.distance / running.pinch.scale;
    },
    onCancel: () => finish("onCancel"),
  });
  const forgetPress = () => {
    firstPress = null;
  };
  const stopPresses = observePointer(element, (down) => {
    firstPress = down;
    return { onUp: forgetPress, onCancel: forgetPress };
  });
  // Safari zooms in spite of `touch-action`. Without fingers on the element it is a trackpad, which stays the browser's.
  const stopZoom = listen(element, "gesturestart", (event) => {
    if (running || firstPress?.pointerType === "touch") event.preventDefault();
  });
  return together(stopTouches, stopPresses, stopZoom, () => finish("onCancel"));
}
