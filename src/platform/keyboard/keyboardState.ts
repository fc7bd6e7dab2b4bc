import { createSignal } from "@/lib/listen";
import type { Store } from "@/lib/store";

/**
 * The events of one movement, in order: "willShow", "willHide" or "willChangeFrame"; "start"; a "frame" for every
 * frame; "end"; "didShow" or "didHide". A movement that the next one interrupts has no "end".
 */
export type SoftKeyboardEvent =
  | { type: "willShow" | "willHide" | "willChangeFrame" | "start"; height: number; durationMs: number }
  | { type: "frame" | "end" | "didShow" | "didHide"; height: number };

export interface SoftKeyboard {
  /** False without a touch screen: no event ever comes. */
  isTracked(): boolean;
  /** Null when it isn't known. */
  isVisible(): boolean | null;
  /** The height at which the keyboard stands or towards which it moves; 0 while hidden. */
  height(): number;
  /** The height of this frame. Write it to a style; don't render from it. */
  liveHeight: Store<number>;
  subscribe(listener: (event: SoftKeyboardEvent) => void): () => void;
  /** Takes the focus from the text field that has it. */
  dismiss(): void;
}

export const KEYBOARD_MOVE_MS = 250;

/** The keyboard's heights and the order of its events, apart from whatever moves it. */
export function createKeyboardState(follow?: () => () => void) {
  const events = createSignal<SoftKeyboardEvent>(follow);
  let target = 0;
  let live = 0;
  return {
    events,
    target: () => target,
    live: () => live,
    /** Sets the height without an event. */
    reset(height: number) {
      target = height;
      live = height;
    },
    start(height: number) {
      const type = height === 0 ? "willHide" : target === 0 ? "willShow" : "willChangeFrame";
      target = height;
      events.emit({ type, height, durationMs: KEYBOARD_MOVE_MS });
      events.emit({ type: "start", height, durationMs: KEYBOARD_MOVE_MS });
    },
    frame(height: number) {
      live = height;
      events.emit({ type: "frame", height });
    },
    end() {
      const height = target;
      live = height;
      events.emit({ type: "end", height });
      events.emit({ type: height > 0 ? "didShow" : "didHide", height });
    },
  };
}
