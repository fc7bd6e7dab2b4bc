/*
 * Runs one anchoring at a time through the shared `state.anchor`: a start makes it pending, an
 * attempt scrolls to the focused row and then corrects the offset from its measured layout, and
 * settling ends it. Whichever of attempt, timeout and cancel comes first decides the outcome; the
 * later ones find nothing pending and do nothing. The generation keeps a slow scroll begun under
 * an earlier start from settling a newer one.
 */
import { spacing } from "@/design/theme/tokens";
import { createGeneration } from "@/lib/generation";
import { createStore } from "@/lib/store";
import { announce } from "@/platform/announce";
import { systemTimers } from "@/platform/timers";
import { computeExactAnchorOffset } from "./anchorOffset";
import { isNearLatest } from "./following";
import { FOLLOW, KEEP_VISIBLE, type ScrollState } from "./scrollState";

export const ANCHOR_TIMEOUT_MS = 1500;

/** Brings the focused row into view while the list is hidden, then shows the list and highlights the row. */
export function createTargetAnchor(state: ScrollState, startsHidden: boolean) {
  const { inputs, metrics } = state;
  const hidden = createStore(startsHidden);
  const sequence = createGeneration();
  let attempted = false;
  let cancelTimeout = () => {};

  function settle(outcome: "settled" | "cancelled") {
    if (state.anchor !== "pending") return;
    const { list, rows, focusedIndex, focusedIsTarget, arrivalAnnouncement } = inputs();
    cancelTimeout();
    state.anchor = outcome;
    state.policy = FOLLOW;
    // Without a viewport height nearness can't be judged, so following stays as it was.
    if (metrics.viewportHeight > 0) state.following = isNearLatest(metrics);
    state.reportFollowingIfChanged();
    hidden.set(false);
    list?.recheckEnds();
    if (outcome !== "settled" || !focusedIsTarget) return;
    state.highlightedId.set(rows[focusedIndex]?.id ?? null);
    if (arrivalAnnouncement) announce(arrivalAnnouncement);
  }

  function placeExactly(): boolean {
    const { list, focusedIndex, insets } = inputs();
    const layout = list?.itemLayout(focusedIndex);
    // An unmeasured row or viewport gives false, which the attempt turns into a cancellation.
    if (!list || !layout || metrics.viewportHeight <= 0) return false;
    // Stored before the list reports it, because `settle` reads these metrics right afterwards to
    // decide following.
    metrics.offsetY = computeExactAnchorOffset({
      ...metrics,
      firstItemOffset: list.firstItemOffset(),
      itemY: layout.y,
      itemHeight: layout.height,
      obscuredTop: insets.top,
      obscuredBottom: insets.bottom,
      gap: spacing.sm,
      placement: "upper",
    });
    list.scrollToOffset(metrics.offsetY, false);
    list.holdItem(focusedIndex, "body");
    return true;
  }

  return {
    hidden,
    cancel: () => settle("cancelled"),

    start() {
      sequence.cancel();
      attempted = false;
      state.anchor = "pending";
      state.following = false;
      state.policy = KEEP_VISIBLE;
      state.highlightedId.set(null);
      hidden.set(true);
    },

    restartTimeout() {
      cancelTimeout();
      if (state.anchor === "pending")
        cancelTimeout = systemTimers.after(ANCHOR_TIMEOUT_MS, () => settle("cancelled"));
    },

    /** At most one for each start. */
    async attempt() {
      const { list, focusedIndex } = inputs();
      if (state.anchor !== "pending" || attempted || !list || focusedIndex < 0) return;
      // Set before the await, so that a second call during the scroll stops at the check above.
      attempted = true;
      const isCurrent = sequence.current();
      const reached = await list.scrollToIndex(focusedIndex, { viewPosition: 1, animated: false }).then(
        () => true,
        () => false,
      );
      // A new start or a stop makes this attempt stale; a timeout or a drag leaves it current but
      // no longer pending. So both are checked.
      if (isCurrent() && state.anchor === "pending")
        settle(reached && placeExactly() ? "settled" : "cancelled");
    },

    stop() {
      sequence.cancel();
      cancelTimeout();
    },
  };
}
