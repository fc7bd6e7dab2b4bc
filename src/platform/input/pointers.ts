import { listen, together } from "@/lib/listen";
import { systemTimers } from "../timers";

export interface PointerFollower {
  onMove?(event: PointerEvent): void;
  onUp?(event: PointerEvent): void;
  /** The browser took the pointer (to scroll, mostly), or the observing was stopped. */
  onCancel?(): void;
}

/**
 * Observes one finger, a pen or the left mouse button from its press on the element to its release anywhere, without
 * claiming it. `onDown` answers who follows this press, or null. Returns a function that stops the observing.
 */
export function observePointer(
  element: HTMLElement,
  onDown: (down: PointerEvent) => PointerFollower | null,
): () => void {
  let cancelPress = () => {};
  let followed = "";
  const stopPresses = listen<PointerEvent>(element, "pointerdown", (down) => {
    if (!down.isPrimary || down.button !== 0) return;
    // The palm comes down beside the pen.
    if (followed === "pen" && down.pointerType === "touch") return;
    cancelPress();
    const follower = onDown(down);
    if (!follower) return;
    followed = down.pointerType;
    const finish = () => {
      followed = "";
      stopFollowing();
      cancelPress = () => {};
    };
    const follow = (event: PointerEvent) => {
      if (event.pointerId !== down.pointerId) return;
      if (event.type === "pointermove") return follower.onMove?.(event);
      if (event.type === "pointercancel") return cancelPress();
      finish();
      follower.onUp?.(event);
    };
    const types = ["pointermove", "pointerup", "pointercancel"];
    const stopFollowing = listen(element.ownerDocument, types, follow, { capture: true });
    cancelPress = () => {
      finish();
      follower.onCancel?.();
    };
  });
  return together(stopPresses, () => cancelPress());
}

/** A finger's click follows its release in a task of its own. */
export const CLICK_FOLLOWS_WITHIN_MS = 400;

const claimed = new WeakSet<PointerEvent>();
let claimLasts = false;

/** Whether a gesture has claimed the press that goes on, or that has ended just now. */
export const isPressClaimed = (): boolean => claimLasts;

/** Keeps a claimed press from also clicking, selecting, dragging or opening the browser's menu. */
function suppressDefaults(down: PointerEvent): void {
  claimLasts = true;
  const swallow = (event: Event) => {
    event.preventDefault();
    event.stopPropagation();
  };
  const capture = { capture: true };
  let cancelTimer = () => {};
  const stopWhileDown = listen(window, ["selectstart", "dragstart", "contextmenu"], swallow, capture);
  const onRelease = (event: PointerEvent) => {
    if (event.pointerId !== down.pointerId) return;
    stopWhileDown();
    cancelTimer = systemTimers.after(CLICK_FOLLOWS_WITHIN_MS, () => stop());
  };
  const onClick = (event: MouseEvent) => {
    // A click without a count comes from the keyboard or a screen reader.
    if (event.detail === 0) return;
    swallow(event);
    stop();
  };
  const stop: () => void = together(
    stopWhileDown,
    listen(window, ["pointerup", "pointercancel"], onRelease, capture),
    listen(window, "click", onClick, capture),
    listen<PointerEvent>(window, "pointerdown", (next) => next.isPrimary && stop(), capture),
    () => cancelTimer(),
    () => {
      claimLasts = false;
    },
  );
}

/** Makes a press one gesture's own; false when another gesture was first. The click that would follow is swallowed. */
export function claimPress(down: PointerEvent): boolean {
  if (claimed.has(down)) return false;
  claimed.add(down);
  suppressDefaults(down);
  return true;
}
