/*
 * Turns snap points, keyboard, drags and close requests into three animated values that the sheet
 * draws from. While it is open, effects move them towards targets derived at each render; a drag
 * writes height and offset directly, and its release picks the next snap. `closing` only ever
 * turns true, and from then on the offset runs one slide that ends in `onGone`.
 */
import { type RefObject, useEffect, useLayoutEffect, useRef, useState } from "react";
import type { Timing } from "@/design/animation/animatedValue";
import { easeOutCubic } from "@/design/animation/curves";
import { useAnimatedValue } from "@/design/animation/useAnimatedValue";
import { useViewport } from "@/design/layers/viewport";
import { useSheetKeyboardHeight } from "@/design/panes/useKeyboardHeight";
import { useReduceMotion } from "@/design/useReduceMotion";
import { useLatestCallback } from "@/lib/useLatestCallback";
import { attachPan } from "@/platform/input/gestures";
import {
  draggedPose,
  resolveSnapHeights,
  restingHeight,
  SETTLE_CLOSED,
  type SnapPoint,
  settleTarget,
} from "./snapPoints";

const OPENING = { duration: 260, easing: easeOutCubic };
const FOLLOWING = { duration: 200, easing: easeOutCubic };
const CLOSING = { duration: 220, easing: easeOutCubic };
const LIFTING = { duration: 160 };
const SETTLING = { duration: 180 };

const TOP_MARGIN = 8;
/** The sheet leaves this much further than its height, so that its shadow leaves too. */
const CLOSING_OVERSHOOT = 40;
const DRAG_START = 6;

interface SheetMotionOptions {
  snapPoints: readonly SnapPoint[];
  index: number;
  closable: boolean;
  /** Decides in place of a drag, the scrim and Back whether the sheet closes. */
  onLeave: ((close: () => void) => void) | undefined;
  dragZone: RefObject<HTMLElement | null>;
  /** The closing slide has ended. */
  onGone: () => void;
}

/** A sheet's height, its offset below its resting place and its lift above the keyboard, from rise to close. */
export function useSheetMotion({
  snapPoints,
  index,
  closable,
  onLeave,
  dragZone,
  onGone,
}: SheetMotionOptions) {
  const viewport = useViewport();
  const keyboardHeight = useSheetKeyboardHeight();
  const reduced = useReduceMotion();
  const [snapIndex, setSnapIndex] = useState(index);
  const [closing, setClosing] = useState(false);
  const close = useLatestCallback(() => setClosing(true));
  // The gate for the user's ways out. `close` skips it, so the content and the owner can close a
  // sheet that isn't closable.
  const leave = useLatestCallback(() => {
    if (!closable || closing) return;
    if (onLeave) onLeave(close);
    else close();
  });

  // Snaps can merge when room is short: with 360 left of 800, "50%" and "92%" both become 360.
  // `snapIndex` may then point past the list, which `restingHeight` clamps.
  const available = viewport.height - viewport.insets.top - TOP_MARGIN - keyboardHeight;
  const heights = resolveSnapHeights(snapPoints, viewport.height, available);
  const targetHeight = restingHeight(heights, snapIndex, keyboardHeight);
  const height = useAnimatedValue(targetHeight);
  // Starts a whole window height down, so the sheet is out of sight before it rises.
  const offset = useAnimatedValue(viewport.height);
  const lift = useAnimatedValue(keyboardHeight);

  // Reduced motion shortens a timing to zero rather than skipping it, so the close still reports
  // through `finish`.
  const paced = useLatestCallback((timing: Timing): Timing => (reduced ? { duration: 0 } : timing));
  const finish = useLatestCallback((finished: boolean) => {
    if (finished) onGone();
  });
  useLayoutEffect(() => {
    if (!closing) return offset.timing(0, paced(OPENING));
    // The slide's length is read from the height once, so the height must stand still: at 400 the
    // sheet travels 440.
    height.stop();
    offset.timing(height.get() + CLOSING_OVERSHOOT, paced(CLOSING), finish);
  }, [closing, offset, height, paced, finish]);
  useLayoutEffect(() => {
    if (!closing) height.timing(targetHeight, paced(FOLLOWING));
  }, [closing, targetHeight, height, paced]);
  useLayoutEffect(() => lift.timing(keyboardHeight, paced(LIFTING)), [keyboardHeight, lift, paced]);

  // A drag moves nothing once the close has begun, so the slide always runs to its end.
  const dragStart = useRef(0);
  // From 400, a `dy` of -50 gives height 450, while 100 keeps the height and gives offset 100 if
  // closable.
  const drag = useLatestCallback((dy: number) => {
    if (closing) return;
    const pose = draggedPose(heights, dragStart.current - dy, closable);
    height.set(pose.height);
    offset.set(pose.offset);
  });
  const restAt = useLatestCallback((restHeight: number = targetHeight) => {
    if (closing) return;
    height.timing(restHeight, paced(SETTLING));
    offset.timing(0, paced(SETTLING));
  });
  const settle = useLatestCallback((velocityY: number) => {
    const visible = height.get() - offset.get();
    const target = settleTarget(heights, visible, velocityY, closable);
    if (target === SETTLE_CLOSED) {
      // The owner may refuse or ask first, so the sheet returns to rest meanwhile. Without
      // `onLeave` it slides away from where the finger left it.
      if (onLeave) restAt();
      return leave();
    }
    // Stored so that later keyboard or window changes rest at the chosen snap.
    setSnapIndex(target);
    restAt(heights[target] ?? visible);
  });
  useEffect(() => {
    if (!dragZone.current || closing) return;
    return attachPan(dragZone.current, {
      axis: "y",
      startDistance: DRAG_START,
      failDistance: Number.POSITIVE_INFINITY,
      touchAction: "none",
      onStart() {
        // The visible part, so a sheet caught in mid-slide doesn't jump under the finger.
        dragStart.current = height.get() - offset.get();
      },
      onMove: ({ dy }) => drag(dy),
      onEnd: ({ velocityY }) => settle(velocityY),
      // Without an argument it returns to `targetHeight`, the rest from before the drag.
      onCancel: () => restAt(),
    });
  }, [dragZone, closing, height, offset, drag, settle, restAt]);

  return { height, offset, lift, close, leave };
}
