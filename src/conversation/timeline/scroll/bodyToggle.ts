import { together } from "@/lib/listen";
import { systemTimers } from "@/platform/timers";
import { reduceMotion } from "@/platform/window";
import { KEEP_VISIBLE, type ScrollState } from "./scrollState";

const MARGIN = 16;
const CHECKS_AFTER_MS = [60, 340];

/** Keeps a message in view while its body folds or unfolds. */
export function createBodyToggle(state: ScrollState) {
  const { inputs, metrics } = state;
  let cancelChecks = () => {};

  /** A folded row keeps its bottom where it was; an unfolded one shows it above the dock, unless its top would slip under the header. */
  function check(messageId: string, bottomDistance: number | null) {
    const edges = state.rowEdges(state.indexOf(messageId));
    if (!edges || !inputs().active) return;
    const { offsetY, contentHeight, viewportHeight } = metrics;
    const { insets } = inputs();
    const showingBottom = edges.bottom - (viewportHeight - insets.bottom) + MARGIN;
    if (bottomDistance === null && showingBottom <= offsetY) return;
    const target =
      bottomDistance === null
        ? Math.min(showingBottom, edges.top - MARGIN - insets.top)
        : Math.min(edges.bottom - bottomDistance, contentHeight - viewportHeight);
    state.scrollUnlessThere(Math.max(0, target), !reduceMotion.getSnapshot());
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
