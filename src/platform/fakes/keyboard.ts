import { createKeyboardState, type SoftKeyboard } from "../keyboard/keyboardState";

const state = createKeyboardState();
let tracked = true;

function moveTo(height: number): void {
  state.start(height);
  state.frame(height);
  state.end();
}

export const keyboard: SoftKeyboard = {
  isTracked: () => tracked,
  isVisible: () => (tracked ? state.target() > 0 : null),
  height: state.target,
  liveHeight: { subscribe: state.events.subscribe, getSnapshot: state.live },
  subscribe: state.events.subscribe,
  dismiss() {
    if (state.target() > 0) moveTo(0);
  },
};

export const fakeKeyboard = {
  /** A whole movement at once. */
  show: moveTo,
  hide: () => moveTo(0),
  /** A movement step by step. */
  start: state.start,
  frame: state.frame,
  end: state.end,
  /** One event out of order, which changes no height. */
  emit: state.events.emit,
  /** Sets the scene without any event. */
  reset(scene: { height?: number; tracked?: boolean } = {}) {
    tracked = scene.tracked ?? true;
    state.reset(scene.height ?? 0);
  },
};
