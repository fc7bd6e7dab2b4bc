import { together } from "@/lib/listen";
import { systemTimers } from "@/platform/timers";
import { reduceMotion } from "@/platform/window";
import { KEEP_VISIBLE, type ScrollState } from "./scrollState";

const MARGIN = 16;
const CHECKS_AFTER_MS = [60, 340];

interface ToggleView {
  offsetY: number;
  viewportHeight: number;
  /** What is covered of the viewport. */
  insets: { top: number; bottom: number };
}

/**
 * Where a list belongs once a row's body has unfolded; null if it may stay. The row shows its bottom above the dock,
 * unless its top would slip under the header.
 */
export function offsetOfUnfolded(
  edges: { top: number; bottom: number },
  { offsetY, viewportHeight, insets }: ToggleView,
): number | null {
  const showingBottom = edges.bottom - (viewportHeight - insets.bottom) + MARGIN;
  return showingBottom <= offsetY ? null : Math.min(showingBottom, edges.top - MARGIN - insets.top);
}

/** Keeps a message in view while its body folds or unfolds. */
export function createBodyToggle(state: ScrollState) {
  const { inputs, metrics } = state;
  let cancelChecks = () => {};

  /** A folded row keeps its bottom where it was. */
  function check(messageId: string, bottomDistance: number | null) {
    const edges = state.rowEdges(state.indexOf(messageId));
    if (!edges || !inputs().active) return;
    const { offsetY, contentHeight, viewportHeight } = metrics;
    const target =
      bottomDistance === null
        ? offsetOfUnfolded(edges, { offsetY, viewportHeight, insets: inputs().insets })
        : Math.min(edges.bottom - bottomDistance, contentHeight - viewportHeight);
    if (target !== null) state.scrollUnlessThere(Math.max(0, target), !reduceMotion.getSnapshot());
  }

  return {
    onToggle(messageId: string, collapsing = false) {
      state.following = false;
      state.policy = KEEP_VISIBLE;
      cancelChecks();
      const index = state.indexOf(messageId);
      const edges = state.rowEdges(index);
      const bottomDistance = collapsing && edges ? edges.bottom - metrics.offsetY : null;
      inputs().list?.holdItem(index, collapsing ? 1 : "body");
      cancelChecks = together(
        ...CHECKS_AFTER_MS.map((delay) => systemTimers.after(delay, () => check(messageId, bottomDistance))),
      );
    },
    stop: () => cancelChecks(),
  };
}
