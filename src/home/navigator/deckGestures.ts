import type { IsCurrent } from "@/lib/generation";
import { together } from "@/lib/listen";
import { attachPan } from "@/platform/input/gestures";
import { claimPress, observePointer } from "@/platform/input/pointers";
import { attachPinch } from "@/platform/input/touches";
import { attachWheelSteps } from "@/platform/input/wheelSteps";
import { pointInFrame } from "@/platform/measure";
import type { Deck } from "./deck";

/** A swipe from this near to a side is the system's Back. */
const SYSTEM_EDGE = 24;
const TAP_SLOP = 8;
const DISMISS_DISTANCE = 80;
const DISMISS_SPEED = 600;
const SPREAD_TO_CLOSE = 1.18;

/** Swipes and the wheel turn the cards; a drag down or a spread of two fingers closes. Returns a function that detaches them. */
export function attachDeckGestures(area: HTMLElement, deck: Deck): () => void {
  let mayDismiss: IsCurrent = () => false;
  return together(
    attachPan(area, {
      axis: "x",
      startDistance: 12,
      failDistance: 16,
      touchAction: "none",
      accepts(down) {
        const { x } = pointInFrame(down);
        return deck.takesInput() && x >= SYSTEM_EDGE && x <= area.offsetWidth - SYSTEM_EDGE;
      },
      onStart: deck.startPan,
      onMove: ({ dx }) => deck.movePan(dx),
      onEnd: ({ dx, velocityX }) => deck.endPan(dx, velocityX),
      onCancel: deck.cancelPan,
    }),
    attachPan(area, {
      axis: "y",
      direction: 1,
      startDistance: 18,
      failDistance: 12,
      touchAction: "none",
      judge: ({ dy }, verdict) => (dy < -18 ? "fail" : verdict),
      onStart() {
        mayDismiss = deck.startDismissal();
      },
      onEnd({ dy, velocityY }) {
        if (mayDismiss() && (dy > DISMISS_DISTANCE || velocityY > DISMISS_SPEED)) deck.cancelOrClose();
      },
    }),
    attachPinch(area, {
      accepts: () => !deck.opening.getSnapshot(),
      onEnd: ({ scale }) => scale > SPREAD_TO_CLOSE && deck.close(),
    }),
    // A press that wandered off without becoming a swipe would still click its card.
    observePointer(area, (down) => ({
      onUp: (up) =>
        Math.hypot(up.clientX - down.clientX, up.clientY - down.clientY) > TAP_SLOP && claimPress(down),
    })),
    attachWheelSteps(area, deck.turnAgain),
  );
}
