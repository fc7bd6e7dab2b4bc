/*
 * Turns pinches, drags, taps, wheel steps and keys on one element into calls on the zoom, and
 * joins their detachers into one. Whether the zoom counts as zoomed decides who gets a drag: the
 * free pan moves an enlarged picture, and the vertical pan drags one at rest towards dismissal.
 * The `pinching` flag keeps the fingers of a pinch from also counting as that drag or as a tap.
 */
import { together } from "@/lib/listen";
import { attachFreePan } from "@/platform/input/freePan";
import { attachPan } from "@/platform/input/gestures";
import { attachKeyZoom } from "@/platform/input/keyZoom";
import { observePointer } from "@/platform/input/pointers";
import { attachPinch } from "@/platform/input/touches";
import { attachWheelZoom } from "@/platform/input/wheelZoom";
import { systemTimers } from "@/platform/timers";
import type { Zoom } from "./zoom";

const DRAG_START = 14;
const PAN_START = 4;
const KEY_PAN = 48;
const TAP_SLACK = 10;
const DOUBLE_TAP_MS = 350;
const WHEEL_RESTS_AFTER_MS = 150;

/** Not `dblclick`: fingers don't send it everywhere. */
function attachTaps(
  element: HTMLElement,
  isPinching: () => boolean,
  onDoubleTap: () => void,
  onTap?: () => void,
) {
  // Infinitely long ago, so the first press can't count as a second one.
  let lastTapAt = -Infinity;
  let cancelTap = () => {};
  const stop = observePointer(element, (down) => {
    cancelTap();
    const second = down.timeStamp - lastTapAt <= DOUBLE_TAP_MS;
    let still = true;
    // Cleared at each press, so a third quick tap starts a new pair. With a tap that ended at
    // 1000, a press at 1300 is second, as 300 is within 350.
    lastTapAt = -Infinity;
    return {
      onMove({ clientX, clientY }) {
        if (Math.hypot(clientX - down.clientX, clientY - down.clientY) > TAP_SLACK) still = false;
      },
      onUp(up) {
        if (!still || isPinching() || up.timeStamp - down.timeStamp > DOUBLE_TAP_MS) return;
        if (second) return onDoubleTap();
        lastTapAt = up.timeStamp;
        // The single tap waits this long so that another press can still cancel it.
        if (onTap) cancelTap = systemTimers.after(DOUBLE_TAP_MS, onTap);
      },
    };
  });
  // Wrapped in a function because `cancelTap` is reassigned; passed directly, it would stay the
  // initial no-op.
  return together(stop, () => cancelTap());
}

/** A run of the wheel's steps is one pinch. */
function attachWheelPinch(element: HTMLElement, zoom: Zoom): () => void {
  let cancelEnd = () => {};
  const stop = attachWheelZoom(element, (factor) => {
    cancelEnd();
    zoom.scaleBy(factor);
    // Each step restarts the wait, so the scale is saved, or returned to rest, once the wheel
    // pauses.
    cancelEnd = systemTimers.after(WHEEL_RESTS_AFTER_MS, zoom.endPinch);
  });
  return together(stop, () => cancelEnd());
}

/** While the picture is enlarged the arrows move it instead of turning the page, as a drag does. */
function attachKeys(element: HTMLElement, zoom: Zoom): () => void {
  return attachKeyZoom(
    element,
    (factor) => {
      // `pinch` multiplies the saved scale, so it must be ended at once for the next key to build
      // on it: 2 by a factor of 1.5 is saved as 3.
      zoom.pinch(factor);
      zoom.endPinch();
    },
    ({ x, y }) => {
      if (!zoom.isZoomed()) return false;
      zoom.startPan();
      zoom.pan(-x * KEY_PAN, -y * KEY_PAN);
      return true;
    },
  );
}

/** Lets fingers, the mouse, the wheel and keys on the element drive the zoom. Returns a function that detaches it. */
export function attachZoomGestures(element: HTMLElement, zoom: Zoom, onTap?: () => void): () => void {
  let pinching = false;
  const endPinch = () => {
    pinching = false;
    zoom.endPinch();
  };
  return together(
    attachPinch(element, {
      onStart() {
        pinching = true;
        // The first finger may already have dragged the picture, so that offset is undone.
        zoom.springBack();
      },
      onMove: ({ scale }) => zoom.pinch(scale),
      onEnd: endPinch,
      onCancel: endPinch,
    }),
    attachFreePan(element, {
      startDistance: PAN_START,
      accepts: zoom.isZoomed,
      onStart: zoom.startPan,
      onMove: ({ dx, dy }) => zoom.isZoomed() && zoom.pan(dx, dy),
    }),
    attachPan(element, {
      axis: "y",
      startDistance: DRAG_START,
      failDistance: DRAG_START,
      touchAction: "none",
      accepts: () => !zoom.isZoomed(),
      // `isZoomed` reads the saved scale, which changes only when a pinch ends, so `pinching` has
      // to cover the time before.
      onMove: ({ dy }) => pinching || zoom.isZoomed() || zoom.drag(dy),
      onEnd: ({ dy, velocityY }) =>
        pinching || zoom.isZoomed() ? zoom.springBack() : zoom.endDrag(dy, velocityY),
      onCancel: zoom.springBack,
    }),
    attachTaps(element, () => pinching, zoom.doubleTap, onTap),
    attachWheelPinch(element, zoom),
    attachKeys(element, zoom),
  );
}
