/*
 * Turns keyboard events, app returns and the state of a hold into one published number, the height
 * covered now. Events update a few local variables and the hold's cells; `coverage` then combines
 * them through `heldCoverage`, and `publish` stores the result. Since events can be late, missing
 * or out of order, delayed checks ask the keyboard itself and correct the state. The follower
 * writes to the hold it is given, and it works until `stop` is called.
 */
import { createAnimatedValue } from "@/design/animation/animatedValue";
import { cubicBezier } from "@/design/timing";
import { isGeometryTraceEnabled, SPACER_SAMPLE_REASON, traceGeometry } from "@/diagnostics/geometryTrace";
import { together } from "@/lib/listen";
import { createStore, type Store } from "@/lib/store";
import { appState } from "@/platform/appState";
import { keyboard, type SoftKeyboardEvent } from "@/platform/keyboard/keyboard";
import {
  HOLD_IDLE,
  HOLD_RELEASING,
  HOLD_TOLERANCE,
  heldCoverage,
  KEYBOARD_HIDDEN_SETTLE_MS,
  type KeyboardHold,
  keyboardTiming,
  settleHold,
} from "./keyboardHold";

/**
 * Used when a movement reports no positive duration.
 */
const DEFAULT_MOVE_MS = 260;
const moveCurve = cubicBezier(0.2, 0.9, 0.25, 1);
/** A page that returns to the foreground may have missed the keyboard's coming or going. */
const RESUME_CHECKS = [
  [120, "resumeFast"],
  [500, "resumeLate"],
] as const;

export interface KeyboardSpaceOptions {
  hold: KeyboardHold;
  /** Eases towards each new height on a curve of its own until the keyboard's frames come. */
  smooth: boolean;
  /** Recorded with each sample of the geometry trace. */
  sampled?(): Record<string, number>;
}

export interface KeyboardSpace {
  /** The height that the keyboard, or the hold in its place, covers in this frame. */
  covered: Store<number>;
  /**
   * Ends the subscriptions, the animation and the pending checks; `covered` then keeps its last
   * value.
   */
  stop(): void;
}

/**
 * Follows the keyboard and feeds the hold. The keyboard's movements (start, frame, end) and its announcements
 * (will and did show or hide) don't always agree; this is where they are reconciled.
 */
export function followKeyboardSpace({ hold, smooth, sampled }: KeyboardSpaceOptions): KeyboardSpace {
  // Starts at the present height, so that a first smooth movement eases from there and not from 0.
  // Without `smooth` it stays at 0 and isn't read for the height.
  const driven = createAnimatedValue(smooth ? keyboard.height() : 0, hold.clock);
  const resumeChecks = new Set<() => void>();
  let cancelWatchdog = () => {};
  /** Of the latest movement; -1 before the first. */
  let target = -1;
  // Set once the keyboard is known to be gone; it then outranks a live height that still reads
  // above 0.
  let hidden = false;
  // Stands in for the live height while that reads 0 and no movement has been reported, as with a
  // keyboard that was up before the follower began.
  let fallback = keyboard.height();

  // The order is the rule: the eased value once a smooth movement has begun, then a known absence,
  // then the tracked height, and the fallback last. A reported movement rules the fallback out, so
  // a live 0 then means 0.
  function live(): number {
    if (smooth && target >= 0) return driven.get();
    if (hidden) return 0;
    const tracked = keyboard.liveHeight.getSnapshot();
    if (tracked > 0) return tracked;
    return hold.lastNativeHeight.get() < 0 ? fallback : 0;
  }

  const coverage = () =>
    heldCoverage(hold.phase.get(), live(), hold.steady.get(), hold.releaseFrom.get(), hold.release.get());
  const covered = createStore(coverage());
  // Needed after changes to `hidden`, `target` or `fallback`, which are plain variables that
  // notify nobody.
  const publish = () => covered.set(coverage());

  function sample(reason: keyof typeof SPACER_SAMPLE_REASON, givenFallback: number): void {
    if (!isGeometryTraceEnabled()) return;
    traceGeometry("spacer_state", {
      reason: SPACER_SAMPLE_REASON[reason],
      fallback: givenFallback,
      visible: keyboard.isVisible() === true,
      live: keyboard.liveHeight.getSnapshot(),
      lastNative: hold.lastNativeHeight.get(),
      driven: driven.get(),
      steady: hold.steady.get(),
      phase: hold.phase.get(),
      hidden,
      target,
      ...sampled?.(),
    });
  }

  function drive(height: number): void {
    if (smooth) driven.set(Math.max(height, 0));
  }

  // Without `smooth` nothing has to move, as the covered height already drops through `hidden`.
  function slideAway(): void {
    if (smooth && driven.get() > HOLD_TOLERANCE) driven.timing(0, keyboardTiming());
  }

  function startMove(height: number, durationMs: number): void {
    target = height;
    hold.lastNativeHeight.set(height);
    if (height > HOLD_TOLERANCE) hidden = false;
    // Tells `closeKeyboardHold` that the keyboard went away under the hold, so its return is worth
    // waiting for.
    if (hold.phase.get() !== HOLD_IDLE) hold.moved.set(1);
    if (!smooth) return;
    const timing = keyboardTiming(durationMs > 0 ? durationMs : DEFAULT_MOVE_MS);
    driven.timing(Math.max(height, 0), { ...timing, easing: moveCurve });
  }

  function endMove(height: number): void {
    // An end that misses the latest target by more than 1 belongs to a movement already overtaken:
    // after starts to 0 and then 280, an end at 0 is ignored.
    const superseded = target >= 0 && Math.abs(height - target) > HOLD_TOLERANCE;
    if (superseded) return;
    hold.lastNativeHeight.set(height);
    drive(height);
    hidden = height <= HOLD_TOLERANCE;
    // Both values are worked out before either is set. An open hold keeps its own; a releasing one
    // becomes idle only if the keyboard ended up.
    const settled = settleHold(hold.phase.get(), hold.steady.get(), height);
    hold.steady.set(settled.steady);
    hold.phase.set(settled.phase);
  }

  // Accepts a keyboard found up, whatever the events said. A height of 1 or less is ignored, and a
  // held height stays as it is.
  function reconcile(height: number): void {
    if (height <= HOLD_TOLERANCE) return;
    hidden = false;
    // Back to "no movement reported", so that `live` may use the new fallback while the tracked
    // height reads 0.
    hold.lastNativeHeight.set(-1);
    fallback = height;
    sample("reconciled", height);
    if (hold.phase.get() === HOLD_IDLE) hold.steady.set(height);
    // Only ever raises the eased value; one already at or above the height is left to the
    // keyboard's own movement.
    if (smooth && driven.get() < height - HOLD_TOLERANCE) driven.timing(height, keyboardTiming());
  }

  function checkLater(delayMs: number, check: () => void): () => void {
    // A check that has run removes itself from the set, so `stop` cancels just those still
    // pending. For the watchdog, which isn't in the set, the delete does nothing.
    const cancel = hold.clock.after(delayMs, () => {
      resumeChecks.delete(cancel);
      check();
      publish();
    });
    return cancel;
  }

  function noteHidden(): void {
    // `target` outlives its movement, so this also holds after a finished show, until a start
    // towards 0 replaces it.
    const showIsUnderWay = target > HOLD_TOLERANCE;
    if (showIsUnderWay) return;
    hidden = true;
    hold.lastNativeHeight.set(0);
    fallback = 0;
    sample("didHide", 0);
    // At most one watchdog is pending; a repeated hide starts its wait again.
    cancelWatchdog();
    cancelWatchdog = checkLater(KEYBOARD_HIDDEN_SETTLE_MS, confirmHidden);
  }

  function confirmHidden(): void {
    if (keyboard.isVisible()) {
      reconcile(keyboard.height());
      return;
    }
    sample("watchdog", 0);
    // A releasing hold gives up without a slide: with `release` at 0 nothing of the old height is
    // blended in. It is idle from here on, so the next condition clears `steady` too. An open hold
    // passes through untouched.
    if (hold.phase.get() === HOLD_RELEASING) {
      hold.phase.set(HOLD_IDLE);
      hold.releaseFrom.set(0);
      hold.release.set(0);
    }
    if (hold.phase.get() === HOLD_IDLE) hold.steady.set(0);
    slideAway();
  }

  function checkAfterResume(reason: "resumeFast" | "resumeLate"): void {
    sample(reason, -1);
    if (keyboard.isVisible()) {
      // Only an idle hold is cleared here; an open one still needs its space, and a releasing one
      // has its own timeout.
      reconcile(keyboard.height());
    } else if (hold.phase.get() === HOLD_IDLE) {
      hidden = true;
      hold.steady.set(0);
      fallback = 0;
      slideAway();
    }
  }

  function onKeyboardEvent(event: SoftKeyboardEvent): void {
    switch (event.type) {
      case "start":
        startMove(event.height, event.durationMs);
        break;
      case "frame":
        drive(event.height);
        break;
      case "end":
        endMove(event.height);
        break;
      case "willShow":
        // Without the cancel, the watchdog of an earlier hide could end a releasing hold just
        // before the keyboard is back.
        hidden = false;
        sample("willShow", -1);
        cancelWatchdog();
        break;
      case "didShow":
        reconcile(event.height);
        break;
      case "willHide":
        // Only the fallback goes; the tracked height or the eased value still carries the keyboard
        // down.
        fallback = 0;
        sample("willHide", 0);
        break;
      case "didHide":
        noteHidden();
        break;
    }
    publish();
  }

  // The last entry is a function so that the watchdog and checks are looked up when stopping;
  // listed directly, they would be those of this moment.
  const stop = together(
    keyboard.subscribe(onKeyboardEvent),
    appState.subscribe(() => {
      if (appState.getSnapshot() !== "active") return;
      for (const [delayMs, reason] of RESUME_CHECKS) {
        resumeChecks.add(checkLater(delayMs, () => checkAfterResume(reason)));
      }
    }),
    ...[hold.phase, hold.steady, hold.release, driven].map((cell) => cell.subscribe(publish)),
    driven.stop,
    () => together(cancelWatchdog, ...resumeChecks)(),
  );
  return { covered, stop };
}
