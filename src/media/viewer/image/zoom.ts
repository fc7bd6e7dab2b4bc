import { type AnimatedValue, createAnimatedValue, pageClock } from "@/design/animation/animatedValue";
import { durations, easeOut, settleSpring } from "@/design/timing";
import { clamp } from "@/lib/clamp";
import type { Size } from "@/platform/window";

const MIN_SCALE = 0.8;
export const MAX_SCALE = 5;
export const DOUBLE_TAP_SCALE = 2.5;
/** A pinch that ends at or below this returns to rest. */
const REST_SCALE = 1.02;
/** A double tap above this returns to rest. */
const ZOOMED_SCALE = 1.05;
export const DISMISS_DISTANCE = 120;
export const DISMISS_VELOCITY = 900;
const FULL_PROGRESS_DISTANCE = 2.5 * DISMISS_DISTANCE;

export interface ZoomHost {
  box(): Size;
  /** In its own pixels. At rest it is fitted into the box. */
  picture(): Size;
  reducesMotion(): boolean;
  onZoomedChange(zoomed: boolean): void;
  /** From 0 to 1. */
  onDismissProgress(progress: number): void;
  onDismiss(): void;
}

export type Zoom = ReturnType<typeof createZoom>;

/** How a picture answers pinches, pans, double taps and the drag that puts it away. It zooms about its centre. */
export function createZoom(host: ZoomHost, clock = pageClock) {
  const scale = createAnimatedValue(1, clock);
  const x = createAnimatedValue(0, clock);
  const y = createAnimatedValue(0, clock);
  const dragY = createAnimatedValue(0, clock);
  let savedScale = 1;
  let panFrom = { x: 0, y: 0 };

  const glide = (value: AnimatedValue, to: number) =>
    value.timing(to, { duration: host.reducesMotion() ? 0 : durations.arrival, easing: easeOut });

  function settleAt(next: number): void {
    savedScale = next;
    glide(scale, next);
    host.onZoomedChange(next > 1);
  }

  function reset(): void {
    glide(x, 0);
    glide(y, 0);
    settleAt(1);
  }

  /** An edge of the picture stops at the edge of the box. A side that fits stays in the middle. */
  function moveWithinLimits(toX: number, toY: number): void {
    const [box, picture] = [host.box(), host.picture()];
    const drawn = scale.get() * Math.min(box.width / picture.width, box.height / picture.height);
    const beyond = (side: "width" | "height") => Math.max(0, picture[side] * drawn - box[side]) / 2;
    x.set(clamp(toX, -beyond("width"), beyond("width")));
    y.set(clamp(toY, -beyond("height"), beyond("height")));
  }

  function scaleTo(next: number): void {
    scale.set(clamp(next, MIN_SCALE, MAX_SCALE));
    // Else a picture that was panned to its edge would shrink right out of sight.
    moveWithinLimits(x.get(), y.get());
  }

  function springBack(): void {
    if (host.reducesMotion()) dragY.set(0);
    else dragY.spring(0, settleSpring);
    host.onDismissProgress(0);
  }

  return {
    values: { scale, x, y, dragY },
    isZoomed: () => savedScale > 1,
    reset,
    springBack,

    /** `factor` counts from the pinch's start. */
    pinch: (factor: number) => scaleTo(savedScale * factor),
    scaleBy: (step: number) => scaleTo(scale.get() * step),
    endPinch: () => (scale.get() <= REST_SCALE ? reset() : settleAt(scale.get())),
    doubleTap: () => (scale.get() > ZOOMED_SCALE ? reset() : settleAt(DOUBLE_TAP_SCALE)),

    startPan(): void {
      panFrom = { x: x.get(), y: y.get() };
    },
    pan: (dx: number, dy: number) => moveWithinLimits(panFrom.x + dx, panFrom.y + dy),

    drag(dy: number): void {
      dragY.set(dy);
      host.onDismissProgress(Math.min(Math.abs(dy) / FULL_PROGRESS_DISTANCE, 1));
    },
    endDrag(dy: number, velocity: number): void {
      if (Math.abs(dy) > DISMISS_DISTANCE || Math.abs(velocity) > DISMISS_VELOCITY) host.onDismiss();
      else springBack();
    },
  };
}
