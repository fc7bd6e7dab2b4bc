import { beginTransition, endTransition, stepTransition } from "@/diagnostics/transitionProbes";
import { createStore } from "@/lib/store";
import { keyboard } from "@/platform/keyboard/keyboard";
import { systemTimers } from "@/platform/timers";
import { bumpDrawerOpenings } from "./drawerOpenings";

/** Until then the content takes no touches, so that the end of a swipe presses nothing. */
export const DRAWER_SETTLE_MS = 420;
/** By then the new conversation's sheet covers the drawer. */
export const DRAWER_CLOSE_UNDER_SHEET_MS = 450;

export type ProfileSection = "settings" | "integrations" | "storage";

interface DrawerState {
  open: boolean;
  /** Null is the first page. A closing leaves it, so that nothing changes while the drawer slides away. */
  section: ProfileSection | null;
  /** The drawer has been opened or dragged, so its content exists. */
  used: boolean;
  interactive: boolean;
  warmStorage: boolean;
  gestureLocks: number;
}

export type Drawer = ReturnType<typeof createDrawer>;

export function createDrawer(isAtHome: () => boolean, timers = systemTimers) {
  const state = createStore<DrawerState>({
    open: false,
    section: null,
    used: false,
    interactive: false,
    warmStorage: false,
    gestureLocks: 0,
  });
  const change = (changes: Partial<DrawerState>) => state.set({ ...state.getSnapshot(), ...changes });
  let createAction: (() => void) | null = null;
  let cancelSettling = () => {};
  let cancelPendingClose = () => {};

  function show() {
    if (!isAtHome()) return;
    keyboard.dismiss();
    const wasOpen = state.getSnapshot().open;
    change({ open: true, used: true, section: null });
    if (wasOpen) return;
    cancelPendingClose();
    stepTransition("confirmed", "drawer_open");
    bumpDrawerOpenings();
    cancelSettling = timers.after(DRAWER_SETTLE_MS, () => {
      change({ interactive: true, warmStorage: true });
      endTransition("drawer_open");
    });
  }

  function close() {
    cancelSettling();
    if (state.getSnapshot().open) change({ open: false, interactive: false });
  }

  const countLocks = (step: number) => change({ gestureLocks: state.getSnapshot().gestureLocks + step });

  return {
    state,
    show,
    close,
    select: (section: ProfileSection | null) => change({ section }),
    back: () => (state.getSnapshot().section ? change({ section: null }) : close()),

    /** A drag has begun to uncover the pane. */
    prepare() {
      if (!state.getSnapshot().used) change({ used: true });
    },
    followCommit(open: boolean) {
      if (!open) return close();
      if (isAtHome()) beginTransition("drawer_open");
      show();
    },

    create() {
      if (!isAtHome() || !createAction) return;
      beginTransition("drawer_new_conversation");
      createAction();
      cancelPendingClose();
      cancelPendingClose = timers.after(DRAWER_CLOSE_UNDER_SHEET_MS, close);
    },
    registerCreate(action: () => void) {
      createAction = action;
      return () => {
        if (createAction === action) createAction = null;
      };
    },

    lockGesture() {
      countLocks(1);
      return () => countLocks(-1);
    },

    dispose() {
      cancelSettling();
      cancelPendingClose();
    },
  };
}
