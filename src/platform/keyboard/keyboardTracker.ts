import type { Timers } from "../timers";
import { createKeyboardState, KEYBOARD_MOVE_MS, type SoftKeyboard } from "./keyboardState";

/** What the tracker needs to know of the browser. */
export interface KeyboardSurroundings extends Timers {
  hasTouchScreen(): boolean;
  /** Whether the focus is in a field that raises the keyboard. */
  isEditing(): boolean;
  /** How much shorter than the page the visible part is, and how far the browser has slid it down the page. */
  viewport(): { lost: number; slid: number };
  /** Differs between the orientations, whose keyboards differ in height. */
  orientation(): string;
  follow(on: { focus(): void; viewport(): void }): () => void;
  dismiss(): void;
  now(): number;
  nextFrame(task: () => void): () => void;
}

/** Less than this is a toolbar that came or went. */
const MIN_KEYBOARD_HEIGHT = 80;
/** Heights that differ by at most this much are the same, and this much counts as no keyboard. */
const TOLERANCE = 1;
const REST_MS = 100;
/** How long a keyboard that was announced on focus may take to appear. */
const CONFIRM_MS = 900;

const easeOut = (progress: number) => 1 - (1 - progress) ** 3;

/**
 * A browser reports the keyboard's height late and in steps. The tracker makes a movement of it: it starts on
 * focus with the height that it remembers, else with the first step, and follows a curve of its own.
 */
export function createKeyboardTracker(browser: KeyboardSurroundings): SoftKeyboard {
  const remembered = new Map<string, number>();
  let unconfirmed = false;
  let movingUntil = 0;
  let cancelFrame = () => {};
  let cancelEnd = () => {};

  function measure(): number {
    if (!browser.hasTouchScreen() || !browser.isEditing()) return 0;
    const { lost, slid } = browser.viewport();
    if (lost <= MIN_KEYBOARD_HEIGHT) return 0;
    remembered.set(browser.orientation(), Math.round(lost));
    // If the browser has slid the page up, less room is needed, but the height must not say that no keyboard is up.
    return Math.max(Math.round(lost - slid), TOLERANCE + 1);
  }

  function endAfter(delayMs: number): void {
    cancelEnd();
    cancelEnd = browser.after(delayMs, () => {
      cancelFrame();
      if (!unconfirmed) return state.end();
      // No keyboard came: a hardware one is attached, or the focus wasn't given inside a tap.
      unconfirmed = false;
      remembered.delete(browser.orientation());
      moveTo(measure());
    });
  }

  function moveTo(height: number): void {
    const from = state.live();
    const startedAt = browser.now();
    const step = () => {
      const progress = Math.min((browser.now() - startedAt) / KEYBOARD_MOVE_MS, 1);
      if (progress < 1) cancelFrame = browser.nextFrame(step);
      state.frame(from + (height - from) * easeOut(progress));
    };
    movingUntil = startedAt + KEYBOARD_MOVE_MS;
    cancelFrame();
    cancelFrame = browser.nextFrame(step);
    endAfter(unconfirmed ? CONFIRM_MS : KEYBOARD_MOVE_MS);
    state.start(height);
  }

  function followViewport(): void {
    const height = measure();
    if (unconfirmed && height === 0 && browser.isEditing()) return;
    const wasUnconfirmed = unconfirmed;
    unconfirmed = false;
    if (Math.abs(height - state.target()) > TOLERANCE) moveTo(height);
    else if (wasUnconfirmed) endAfter(Math.max(REST_MS, movingUntil - browser.now()));
  }

  function followFocus(): void {
    const expected = remembered.get(browser.orientation());
    if (expected && state.target() === 0 && browser.isEditing() && measure() === 0) {
      unconfirmed = true;
      moveTo(expected);
    } else {
      followViewport();
    }
  }

  const state = createKeyboardState(() => {
    state.reset(measure());
    if (!browser.hasTouchScreen()) return () => {};
    const stop = browser.follow({ focus: followFocus, viewport: followViewport });
    return () => {
      stop();
      cancelFrame();
      cancelEnd();
      unconfirmed = false;
    };
  });

  const height = () => (state.events.hasListeners() ? state.target() : measure());
  return {
    isTracked: browser.hasTouchScreen,
    isVisible: () => (browser.hasTouchScreen() ? height() > 0 : null),
    height,
    liveHeight: {
      subscribe: state.events.subscribe,
      getSnapshot: () => (state.events.hasListeners() ? state.live() : measure()),
    },
    subscribe: state.events.subscribe,
    dismiss: browser.dismiss,
  };
}
