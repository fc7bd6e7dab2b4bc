import { isGeometryTraceEnabled, traceGeometry } from "@/diagnostics/geometryTrace";
import { monotonicNow } from "@/platform/idle";
import { systemTimers } from "@/platform/timers";
import { reduceMotion } from "@/platform/window";
import type { TimelineRow } from "../data/timelineRow";
import type { ListScroll, TimelineListHandle } from "../list/listTypes";
import { createArrivalGlide } from "./arrivalGlide";
import { REPIN_WINDOW_MS } from "./covering";
import { distanceFromLatest, isNearLatest, nextFollowing } from "./following";
import { FOLLOW, KEEP_VISIBLE, type Policy, type ScrollState } from "./scrollState";

/** How soon the guide looks again whether the person has let go of the rows. */
const GUIDE_WAIT_MS = 500;

/** What a scroll, a change of rows, of their height or of the viewport does to the list's position. */
export function createPolicies(state: ScrollState) {
  const { inputs, metrics } = state;
  const glide = createArrivalGlide(state);
  let committedRows: readonly TimelineRow[] | undefined;
  /** Null in an empty list; undefined before the first load. */
  let lastRowId: string | null | undefined;
  let dock: { inset: number; changedAt: number } | undefined;
  let footerHeight: number | null = null;
  let cancelGuide = () => {};

  /** By how much the footer has grown since the last call. An empty list's footer fills the list, so it doesn't count. */
  function takeFooterGrowth(): number {
    const { list, rows } = inputs();
    const before = footerHeight;
    footerHeight = list && rows.length > 0 ? list.footerHeight() : null;
    return before === null || footerHeight === null ? 0 : footerHeight - before;
  }

  const traceFacts = () => ({ following: state.following, menuOpen: inputs().menuSession.isMenuOpen() });

  function traceScroll(by: ListScroll["by"]) {
    if (!isGeometryTraceEnabled()) return;
    const { offsetY, contentHeight, viewportHeight: listHeight } = metrics;
    const place = { offsetY, contentHeight, listHeight, insetTop: 0, insetBottom: 0 };
    traceGeometry("timeline_scroll", { ...place, ...traceFacts(), user: by === "person" });
  }

  function holdingPolicy(): Policy {
    if (!state.followsLatest()) return KEEP_VISIBLE;
    return inputs().active
      ? { kind: "keep-distance", distance: Math.max(0, distanceFromLatest(metrics)) }
      : FOLLOW;
  }

  /**
   * The guide answers what the person has just done, often to a message further up, and there they would wait for its
   * new line in vain. So it leads them on, once they have let go of the rows.
   */
  function followGuide() {
    cancelGuide();
    const { active, list, menuSession, selection } = inputs();
    if (!list) return;
    const moves = state.anchor === "pending" || list.isHeld() || list.isMoving();
    if (active && (moves || selection || menuSession.isMenuOpen())) {
      cancelGuide = systemTimers.after(GUIDE_WAIT_MS, followGuide);
      return;
    }
    state.following = true;
    state.reportFollowingIfChanged();
    if (active) list.scrollToEnd(!reduceMotion.getSnapshot());
  }

  function followNewRows() {
    const previous = lastRowId;
    const { rows, change, menuSession } = inputs();
    lastRowId = rows.at(-1)?.id ?? null;
    state.policy = FOLLOW;
    const guideSpeaks = change.kind === "append" && rows.at(-1)?.isGuide;
    if (guideSpeaks && (!state.following || menuSession.isMenuOpen())) return followGuide();
    if (!inputs().active || !state.followsLatest()) return;
    state.repin();
    if (previous !== undefined && previous !== lastRowId) glide.toNewRow(takeFooterGrowth());
  }

  function dockIsChanging(): boolean {
    const inset = inputs().insets.bottom;
    if (dock?.inset !== inset) dock = { inset, changedAt: dock ? monotonicNow() : Number.NEGATIVE_INFINITY };
    return monotonicNow() - dock.changedAt < REPIN_WINDOW_MS;
  }

  /** Scrolls to the end gently. Where no scroll can do that (the end came nearer, or all rows fit), the rows glide. */
  function easeWithDock(list: TimelineListHandle, growth: number) {
    const scrolls = growth >= 0 && metrics.contentHeight > metrics.viewportHeight;
    list.scrollToEnd(scrolls);
    if (!scrolls && growth !== 0 && inputs().rows.length > 0) glide.absorb(growth);
  }

  return {
    onScroll({ by, ...measured }: ListScroll) {
      Object.assign(metrics, measured);
      traceScroll(by);
      // A glide away from the end passes through the zone in which following would start again.
      if (!inputs().active || state.anchor === "pending" || by === "glide") return;
      if (by === "person") state.policy = FOLLOW;
      state.following = nextFollowing(state.following, metrics, by === "person");
      if (isNearLatest(metrics)) cancelGuide();
      state.reportFollowingIfChanged();
    },

    onViewportHeight(height: number) {
      const [previous, wasNear] = [metrics.viewportHeight, isNearLatest(metrics)];
      metrics.viewportHeight = height;
      traceGeometry("timeline_resize", { from: previous, to: height, ...traceFacts() });
      const { active, hasNewer } = inputs();
      if (previous === 0 || state.anchor === "pending" || hasNewer) return;
      if (active && (state.following || wasNear)) {
        state.following = true;
        state.policy = FOLLOW;
      }
      if (state.following) state.repin();
    },

    onLayoutCommit() {
      const { rows, change } = inputs();
      if (rows === committedRows) return;
      const endIsNew = rows.at(-1)?.id !== committedRows?.at(-1)?.id;
      committedRows = rows;
      if (state.anchor === "pending") return;
      if (change.kind === "initial" || change.kind === "append") return followNewRows();
      // The end that the reader had reached was only that of the loaded rows.
      if (change.kind === "newer" && endIsNew) {
        state.following = false;
        state.reportFollowingIfChanged();
      }
      state.policy = holdingPolicy();
    },

    onContentHeight(height: number) {
      const wasAtEnd = distanceFromLatest(metrics) <= 1;
      const besideDock = dockIsChanging();
      const footerGrowth = takeFooterGrowth();
      metrics.contentHeight = height;
      const { list, active, menuSession, settling } = inputs();
      if (!list || state.anchor === "pending") return;
      // Where all fits, no scroll will reach the end.
      if (!state.following && distanceFromLatest({ ...metrics, offsetY: 0 }) <= 1) {
        state.following = true;
        state.policy = FOLLOW;
        state.reportFollowingIfChanged();
      }
      if (!active) return;
      if (menuSession.isMenuOpen() && monotonicNow() >= state.repinUntil) return;
      // Rows are measured as they come into reach; that must not pull back a list that is on its way.
      if (list.isMoving() && !wasAtEnd) return;
      if (state.policy.kind === "keep-distance") {
        state.scrollUnlessThere(
          Math.max(0, height - metrics.viewportHeight - state.policy.distance),
          false,
          0.5,
        );
      } else if (state.policy.kind === "follow" && state.followsLatest()) {
        if (besideDock && !settling && !reduceMotion.getSnapshot()) easeWithDock(list, footerGrowth);
        else list.scrollToEnd(false);
      }
    },
  };
}
