import { COMPOSER_GROWTH_MS } from "@/design/motion/composerGrowth";
import { together } from "@/lib/listen";
import { monotonicNow, nextFrame } from "@/platform/idle";
import { systemTimers } from "@/platform/timers";
import { FOLLOW, KEEP_VISIBLE, type ScrollState } from "./scrollState";

/** How long the composer and the dock may go on moving after a change. */
export const REPIN_WINDOW_MS = COMPOSER_GROWTH_MS + 120;

interface SavedPosition {
  id: string;
  /** From the viewport's top to the row's. */
  delta: number;
}

function onEveryFrame(task: () => void): () => void {
  let cancel = nextFrame(step);
  function step() {
    cancel = nextFrame(step);
    task();
  }
  return () => cancel();
}

/** Keeps the reader's place while another view covers the list, and on the way back. */
export function createCovering(state: ScrollState) {
  const { inputs, metrics } = state;
  let saved: SavedPosition | null = null;
  let stopReturn = () => {};

  function rowAtCentre(): SavedPosition | null {
    const { list, rows } = inputs();
    if (!list || metrics.viewportHeight <= 0) return null;
    const { first, last } = list.visibleRange();
    for (let index = first; index <= last; index++) {
      const [row, edges] = [rows[index], state.rowEdges(index)];
      if (!row || !edges || edges.bottom < metrics.offsetY + metrics.viewportHeight / 2) continue;
      return { id: row.id, delta: edges.top - metrics.offsetY };
    }
    return null;
  }

  function restore({ id, delta }: SavedPosition) {
    const edges = state.rowEdges(state.indexOf(id));
    if (edges) state.scrollUnlessThere(Math.max(0, edges.top - delta), false);
  }

  function pinWhileReturning(): () => void {
    state.policy = FOLLOW;
    state.repinUntil = monotonicNow() + REPIN_WINDOW_MS;
    const pin = () => state.followsLatest() && state.repin();
    pin();
    const stopFrames = onEveryFrame(pin);
    return together(stopFrames, systemTimers.after(REPIN_WINDOW_MS, together(stopFrames, pin)));
  }

  function restoreTwice(position: SavedPosition): () => void {
    state.policy = KEEP_VISIBLE;
    restore(position);
    let cancel = nextFrame(() => {
      cancel = nextFrame(() => restore(position));
    });
    return () => cancel();
  }

  return {
    /** Ends the return, because something else moves the list now. */
    stop: () => stopReturn(),

    becomeInactive() {
      stopReturn();
      // A list that is still on its way to its target gets there under the other view, and stays there.
      saved = state.following || state.anchor === "pending" ? null : rowAtCentre();
    },

    becomeActive() {
      stopReturn();
      const position = saved;
      saved = null;
      if (state.anchor === "pending") return;
      if (state.followsLatest()) stopReturn = pinWhileReturning();
      else if (position) stopReturn = restoreTwice(position);
    },

    beginReturn(): () => void {
      if (inputs().active || state.anchor === "pending") return () => {};
      if (state.followsLatest()) state.policy = FOLLOW;
      const hold = () => {
        if (inputs().active) return;
        if (state.followsLatest()) state.repin();
        else if (saved) restore(saved);
      };
      hold();
      return onEveryFrame(hold);
    },
  };
}
