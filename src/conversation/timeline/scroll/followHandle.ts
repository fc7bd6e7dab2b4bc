import { spacing } from "@/design/theme/tokens";
import { createGeneration } from "@/lib/generation";
import { reduceMotion } from "@/platform/window";
import { inTimelineOrder } from "../data/timelineRow";
import type { TimelineFollowHandle } from "../timelineProps";
import type { createCovering } from "./covering";
import { distanceFromLatest } from "./following";
import { FOLLOW, KEEP_VISIBLE, type ScrollState } from "./scrollState";

export function createFollowHandle(
  state: ScrollState,
  covering: ReturnType<typeof createCovering>,
): TimelineFollowHandle {
  const { inputs } = state;
  const reveals = createGeneration();
  const mayMove = () => inputs().active && state.anchor !== "pending";

  function follow(animated: boolean): boolean {
    if (inputs().hasNewer) return false;
    reveals.cancel();
    state.following = true;
    state.policy = FOLLOW;
    state.reportFollowing();
    if (!mayMove()) return true;
    if (animated) inputs().list?.scrollToEnd(true);
    else state.repin(true);
    return true;
  }

  return {
    isFollowingLatest: state.followsLatest,
    placeOf(message) {
      const next = inputs().rows.findIndex((row) => inTimelineOrder(row, message) > 0);
      if (next < 0) return "end";
      // The first loaded row says nothing about the place of a message from an earlier page.
      const top = next > 0 ? state.rowEdges(next)?.top : undefined;
      if (top === undefined) return "elsewhere";
      const share = (top - state.metrics.offsetY) / state.metrics.viewportHeight;
      if (share < 0 || share > 1) return "elsewhere";
      // A new row moves those above it while the list follows its end, and otherwise those below it.
      const hasRoom = state.followsLatest() ? share > 0.5 : share < 0.7;
      return hasRoom ? "in-view" : "at-edge";
    },
    isAtTop: () => state.metrics.offsetY <= 1,
    followLatest: () => follow(false),
    glideToLatest: () => follow(!reduceMotion.getSnapshot()),
    beginReturn: covering.beginReturn,
    revealInPlace(messageId) {
      const { list } = inputs();
      const index = state.indexOf(messageId);
      if (!list || index < 0 || !mayMove()) return false;
      covering.stop();
      state.following = false;
      state.policy = KEEP_VISIBLE;
      state.reportFollowing();
      state.highlightedId.set(null);
      const isCurrent = reveals.next();
      const arrive = () => {
        if (!isCurrent() || state.anchor === "pending") return;
        state.highlightedId.set(messageId);
        // For one of the newest rows the list doesn't scroll, so no scroll event would start the following again.
        if (distanceFromLatest(state.metrics) <= 1) follow(false);
      };
      const animated = !reduceMotion.getSnapshot();
      /** A row that is taller than the screen is read from its top, not from its middle. */
      const showTop = () => {
        const { top, bottom } = inputs().insets;
        const way = list.wayToItem(state.indexOf(messageId), { top: top + spacing.sm, bottom });
        if (way !== 0) list.scrollToOffset(list.offset() + way, animated);
      };
      list.scrollToIndex(index, { viewPosition: 0.5, animated }).then(showTop).then(arrive, arrive);
      return true;
    },
  };
}
