import { listen, together } from "@/lib/listen";
import { monotonicNow, nextFrame } from "../idle";
import { focusedElement, isTextField } from "../input/focus";
import { systemTimers } from "../timers";
import type { SoftKeyboard } from "./keyboardState";
import { createKeyboardTracker } from "./keyboardTracker";

export type { SoftKeyboard, SoftKeyboardEvent } from "./keyboardState";

const isZoomed = (viewport: VisualViewport) => Math.abs(viewport.scale - 1) > 0.01;

/** Safari scrolls even a fixed page to show the focused field, and the header leaves the screen. */
function undoRevealingScroll(): void {
  if (visualViewport && !isZoomed(visualViewport) && window.scrollY !== 0) window.scrollTo(0, 0);
}

/** The soft keyboard. The page keeps its height under it, so whoever needs the room makes it. */
export const keyboard: SoftKeyboard = createKeyboardTracker({
  hasTouchScreen: () => Boolean(globalThis.visualViewport) && navigator.maxTouchPoints > 0,
  isEditing() {
    const field = focusedElement();
    return isTextField(field) && field.inputMode !== "none";
  },
  viewport() {
    if (!visualViewport) return { lost: 0, slid: 0 };
    return {
      lost: document.documentElement.clientHeight - visualViewport.height * visualViewport.scale,
      slid: isZoomed(visualViewport) ? 0 : visualViewport.offsetTop,
    };
  },
  orientation: () => (window.innerWidth > document.documentElement.clientHeight ? "landscape" : "portrait"),
  follow(on) {
    let cancelLoss = () => {};
    return together(
      listen(document, "focusin", on.focus),
      listen(document, "focusout", () => {
        // The focus may be on its way to another field, and then the keyboard stays.
        cancelLoss();
        cancelLoss = systemTimers.after(0, on.viewport);
      }),
      listen(visualViewport, ["resize", "scroll"], () => {
        undoRevealingScroll();
        on.viewport();
      }),
      () => cancelLoss(),
    );
  },
  dismiss() {
    const field = focusedElement();
    if (isTextField(field)) field.blur();
  },
  now: monotonicNow,
  nextFrame,
  after: systemTimers.after,
});
