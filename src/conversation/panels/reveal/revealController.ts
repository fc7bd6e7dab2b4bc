import { beginTransition, endTransition, stepTransition } from "@/diagnostics/transitionProbes";
import { createStore } from "@/lib/store";
import { systemTimers, type Timers } from "@/platform/timers";

const OPEN_PROBE_MS = 900;

export interface RevealState {
  /** The reveal is asked to be open. */
  open: boolean;
  /** It owns the screen: from the request to open until the surface has come to rest closed. */
  presented: boolean;
}

export function createRevealController(isEnabled: () => boolean, timers: Timers = systemTimers) {
  const state = createStore<RevealState>({ open: false, presented: false });
  let afterClose: (() => void) | null = null;

  function withdraw(): void {
    if (state.getSnapshot().open) state.set({ open: false, presented: true });
  }

  function requestClose(): void {
    if (!state.getSnapshot().open) return;
    beginTransition("reveal_close");
    withdraw();
  }

  const operations = {
    requestOpen(): void {
      if (!isEnabled()) return;
      beginTransition("reveal_open");
      timers.after(OPEN_PROBE_MS, () => endTransition("reveal_open"));
      afterClose = null;
      state.set({ open: true, presented: true });
    },

    requestClose,

    /** The state of this moment: without motion a gesture asks to close and has closed before the next draw. */
    isOpen: () => state.getSnapshot().open,

    /** Runs the action once the reveal has closed, at once if it is closed. Opening it again drops the action. */
    closeThen(action: () => void): void {
      if (state.getSnapshot().presented) {
        afterClose = action;
        requestClose();
      } else action();
    },

    /** For `ContextReveal`: the surface has come to rest closed. */
    closeSettled(): void {
      if (!state.getSnapshot().presented) return;
      stepTransition("settled");
      endTransition();
      state.set({ open: false, presented: false });
      const action = afterClose;
      afterClose = null;
      action?.();
    },
  };

  return { state, operations, withdraw };
}
