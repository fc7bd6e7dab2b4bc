import { listen, together } from "@/lib/listen";
import { nextFrame } from "@/platform/idle";
import { systemTimers } from "@/platform/timers";

/** A scroll has ended after this much silence. Not at `scrollend`: a write in the middle of a fling fires one too. */
const SILENCE_MS = 120;
/** A finger that has moved less than this is still pressing or trembling. */
const DRAG_DISTANCE = 6;
const SCROLL_KEYS = new Set(["ArrowUp", "ArrowDown", "PageUp", "PageDown", "Home", "End", " "]);

export type ScrollSource = "touch" | "wheel" | "keys";

export interface UserScrollListener {
  /** Each time that a finger, the wheel or a key moves it, unlike the glide after that. */
  onStep?(): void;
  /** A finger came down on it, or has left. */
  onFinger?(down: boolean): void;
  onStart(source: ScrollSource): void;
  /** The finger is up, and the glide after it has run out. */
  onEnd(): void;
}

/** Reports when the person begins to move a scroller and when it rests again; browsers don't mark whose a scroll is. */
export function watchUserScroll(
  scroller: HTMLElement,
  listener: UserScrollListener,
  timers = systemTimers,
): () => void {
  let moving: ScrollSource | null = null;
  let finger: { x: number; y: number } | null = null;
  let cancelSilence = () => {};
  let releaseFinger = () => {};

  function awaitSilence() {
    cancelSilence();
    if (!moving || finger) return;
    cancelSilence = timers.after(SILENCE_MS, () => {
      // A busy page gets its timers before the scrolls that it missed; those come with the next frame.
      cancelSilence = nextFrame(() => {
        moving = null;
        listener.onEnd();
      });
    });
  }

  function move(source: ScrollSource) {
    const starts = moving !== source;
    moving = source;
    awaitSilence();
    listener.onStep?.();
    if (starts) listener.onStart(source);
  }

  function onTouchMove({ touches: [touch] }: TouchEvent) {
    if (!finger || !touch) return;
    const along = Math.abs(touch.clientY - finger.y);
    if (along >= DRAG_DISTANCE && along > Math.abs(touch.clientX - finger.x)) move("touch");
  }

  function onTouchStart({ touches: [touch], target }: TouchEvent) {
    if (!touch) return;
    releaseFinger();
    cancelSilence();
    finger = { x: touch.clientX, y: touch.clientY };
    listener.onFinger?.(true);
    // A touch stays with the element under it, and no longer bubbles once that row has left the document.
    releaseFinger = together(
      listen(target, "touchmove", onTouchMove, { passive: true }),
      listen(target, ["touchend", "touchcancel"], () => {
        releaseFinger();
        finger = null;
        listener.onFinger?.(false);
        awaitSilence();
      }),
    );
  }

  function onKeyDown(event: KeyboardEvent) {
    if (SCROLL_KEYS.has(event.key) && !event.defaultPrevented) move("keys");
  }

  return together(
    listen(scroller, "touchstart", onTouchStart, { passive: true }),
    listen(scroller, "wheel", () => move("wheel"), { passive: true }),
    listen(scroller, "keydown", onKeyDown),
    listen(scroller, "scroll", awaitSilence, { passive: true }),
    () => releaseFinger(),
    () => cancelSilence(),
  );
}
