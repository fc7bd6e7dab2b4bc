/*
 * Joins the policies, the target anchor, covering and the body toggle around one shared state, and
 * gives the list a single listener that passes its reports on to them. Layout, size and scroll go
 * to the policies, while the first render and becoming active let a pending anchor make its
 * attempt. The person's own scroll stops covering and the body toggle. No page loads while the
 * list is inactive or an anchor is pending.
 */
import { countRender } from "@/diagnostics/performanceProbes";
import { together } from "@/lib/listen";
import { keyboard } from "@/platform/keyboard/keyboard";
import type { TimelineProbe } from "../../cell/contexts";
import type { TimelineChange } from "../data/itemsState";
import type { ListListener } from "../list/listTypes";
import { createBodyToggle } from "./bodyToggle";
import { createCovering } from "./covering";
import { createFollowHandle } from "./followHandle";
import { createPolicies } from "./policies";
import { createScrollState, FOLLOW, type ScrollInputs } from "./scrollState";
import { createTargetAnchor } from "./targetAnchor";

export type TimelineScroll = ReturnType<typeof createTimelineScroll>;

/** Joins the rules by which one row list moves and pages. `inputs` isn't called before the list is on the screen. */
export function createTimelineScroll(inputs: () => ScrollInputs, hasTarget: boolean) {
  const state = createScrollState(inputs);
  const policies = createPolicies(state);
  const anchor = createTargetAnchor(state, hasTarget);
  const covering = createCovering(state);
  const bodyToggle = createBodyToggle(state);
  let rendered = false;
  let userHasScrolled = false;

  const mayPage = () => inputs().active && state.anchor !== "pending";

  function onPersonScroll() {
    covering.stop();
    bodyToggle.stop();
    if (userHasScrolled) return;
    userHasScrolled = true;
    // `onNearStart` may have been turned away until now, so the list has to look at its ends again
    // once the flag is set.
    inputs().list?.recheckEnds();
  }

  const listener: ListListener = {
    onViewportHeight: policies.onViewportHeight,
    onLayoutCommit() {
      countRender("why_commit");
      policies.onLayoutCommit();
    },
    onContentHeight(height) {
      countRender("why_size");
      inputs().onContentChange();
      policies.onContentHeight(height);
    },
    onScroll(scroll) {
      policies.onScroll(scroll);
      if (scroll.by === "person") onPersonScroll();
    },
    onFirstRender(durationMs) {
      rendered = true;
      inputs().onFirstRender(durationMs);
      void anchor.attempt();
    },
    onNearStart() {
      // Without a focused row, being near the start loads nothing until the person has scrolled.
      if (!mayPage() || !(userHasScrolled || inputs().focusedIndex >= 0)) return;
      countRender("why_older");
      inputs().loadOlder();
    },
    onNearEnd() {
      if (mayPage() && inputs().hasNewer) inputs().loadNewer();
    },
    onDragStart(source) {
      // A wheel or a key must not take the focus from the composer.
      if (source === "touch") keyboard.dismiss();
      inputs().menuSession.release("drag");
      state.policy = FOLLOW;
      // Shows a list that was still hidden for its target and judges following by where it stands;
      // with nothing pending it does nothing.
      anchor.cancel();
      onPersonScroll();
    },
  };

  const probe: TimelineProbe = () => ({ ...state.metrics, following: state.following, anchor: state.anchor });

  return {
    listener,
    probe,
    handle: createFollowHandle(state, covering),
    hiddenForAnchor: anchor.hidden,
    highlightedId: state.highlightedId,
    reportFollowing: state.reportFollowing,
    onBodyToggle: bodyToggle.onToggle,
    stop: together(anchor.stop, covering.stop, bodyToggle.stop),

    onRowsChanged({ kind }: TimelineChange, focusedIndex: number) {
      // Before the first render a target counts whatever the kind of change, as long as no
      // anchoring has begun.
      const startsWithTarget = state.anchor === "none" && !rendered;
      if (focusedIndex >= 0 && (kind === "initial" || startsWithTarget)) {
        covering.stop();
        anchor.start();
        // Otherwise the attempt is left to `onFirstRender` or, in an inactive list, to
        // `onActiveChanged`.
        if (rendered && inputs().active) void anchor.attempt();
      }
      // Outside the condition, because a later change of rows also gives a pending anchor its full
      // 1500 ms again.
      anchor.restartTimeout();
    },

    onActiveChanged(active: boolean) {
      // Can come with true twice in a row, when the app becomes active again; the anchor still
      // makes one attempt for each start.
      if (!rendered) return;
      if (!active) return covering.becomeInactive();
      covering.becomeActive();
      void anchor.attempt();
      inputs().list?.recheckEnds();
    },

    endHighlight(messageId: string) {
      // A highlight that ends late must not clear the one that has since moved to another message.
      if (state.highlightedId.getSnapshot() === messageId) state.highlightedId.set(null);
    },

    /** A group opens under its button; at the end of the list the rows give way upwards instead. */
    onEventsToggle(rowId: string | undefined) {
      if (state.followsLatest() && inputs().active) state.policy = FOLLOW;
      else if (rowId) inputs().list?.holdItem(state.indexOf(rowId), 0);
    },
  };
}
