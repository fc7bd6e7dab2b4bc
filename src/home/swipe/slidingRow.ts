import { createAnimatedValue } from "@/design/animation/animatedValue";
import { feelPress } from "@/design/haptics";
import { createStore } from "@/lib/store";
import { attachPan } from "@/platform/input/gestures";
import { pointInFrame } from "@/platform/measure";
import { reduceMotion } from "@/platform/window";
import { SWIPE_ACTION_WIDTH, type SwipeOutcome, swipeArmed, swipeOutcome } from "./swipeOutcome";

const START_DISTANCE = 12;
const GIVE_UP_LEFTWARD = 10;
/** An open row takes a swipe to the left before the drawer does. */
const CLOSE_DISTANCE = 6;
/** A swipe from the very edge is the system's Back. */
const SYSTEM_EDGE = 24;
const SETTLE_MS = 180;
const DELETE_MS = 160;

/** "moving" is a row that isn't open but shows its actions: under the finger, or on its way back or out. */
type SlidePhase = "closed" | "moving" | "open";

/** One row is open in the whole app; this closes it. */
let closeOpenRow: (() => void) | null = null;

/** The motion of a row that rests at `reveal` when open. `onDelete` runs once until it has answered. */
export function createSlidingRow(reveal: number, onDelete: () => Promise<boolean>) {
  const translate = createAnimatedValue(0);
  const phase = createStore<SlidePhase>("closed");
  let width = 0;
  let deleting = false;

  function slideTo(offset: number, duration: number, onEnd?: (finished: boolean) => void) {
    translate.timing(offset, { duration: reduceMotion.getSnapshot() ? 0 : duration }, onEnd);
  }

  function vacate() {
    if (closeOpenRow === close) closeOpenRow = null;
  }

  function open() {
    if (closeOpenRow !== close) closeOpenRow?.();
    closeOpenRow = close;
    phase.set("open");
    slideTo(reveal, SETTLE_MS);
  }

  function close() {
    vacate();
    phase.set("moving");
    slideTo(0, SETTLE_MS, (finished) => finished && phase.set("closed"));
  }

  function remove(duration: number) {
    if (deleting) return;
    deleting = true;
    vacate();
    phase.set("moving");
    slideTo(width, duration, async () => {
      const deleted = await onDelete().catch(() => false);
      deleting = false;
      if (!deleted) close();
    });
  }

  const settle: Record<SwipeOutcome, () => void> = { open, close, delete: () => remove(SETTLE_MS) };

  function attach(element: HTMLElement): () => void {
    let start = 0;
    let armed = false;
    const startedOpen = () => start >= SWIPE_ACTION_WIDTH;
    return attachPan(element, {
      axis: "x",
      startDistance: START_DISTANCE,
      failDistance: START_DISTANCE,
      accepts: (down) => !deleting && down.pointerType !== "mouse" && pointInFrame(down).x >= SYSTEM_EDGE,
      judge({ dx, dy }, verdict) {
        if (phase.getSnapshot() !== "open") return dx < -GIVE_UP_LEFTWARD ? "fail" : verdict;
        return -dx > Math.max(CLOSE_DISTANCE, Math.abs(dy)) ? "start" : verdict;
      },
      onStart() {
        translate.stop();
        start = translate.get();
        width = element.offsetWidth;
        armed = false;
        if (phase.getSnapshot() === "closed") phase.set("moving");
      },
      onMove({ dx }) {
        translate.set(Math.min(Math.max(start + dx, 0), width));
        const passed = swipeArmed(translate.get(), width, startedOpen());
        if (passed && !armed) feelPress();
        armed = passed;
      },
      onEnd: ({ velocityX }) => settle[swipeOutcome(translate.get(), width, velocityX, startedOpen())](),
      onCancel: () => (phase.getSnapshot() === "open" ? open() : close()),
    });
  }

  return { translate, phase, attach, close, vacate, pressDelete: () => remove(DELETE_MS) };
}
