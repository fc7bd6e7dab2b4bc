import { traceGeometry } from "@/diagnostics/geometryTrace";
import { createStore } from "@/lib/store";
import type { MessageMenuSession } from "../../cell/contexts";
import type { TimelineItemsState } from "../data/itemsState";
import type { TimelineListHandle } from "../list/listTypes";
import type { RowListOptions } from "../timelineProps";
import type { ScrollMetrics } from "./following";

/** What the scrolling needs to know of the latest render. */
export interface ScrollInputs
  extends Pick<TimelineItemsState, "rows" | "change" | "hasNewer" | "focusedIsTarget">,
    Pick<RowListOptions, "selection" | "arrivalAnnouncement" | "onFollowingChange"> {
  list: TimelineListHandle | null;
  /** -1 without a focused row. */
  focusedIndex: number;
  active: boolean;
  insets: { top: number; bottom: number };
  menuSession: MessageMenuSession;
  /** The list is still hidden while its last rows find their size. */
  settling: boolean;
  loadOlder(): void;
  loadNewer(): void;
  onFirstRender(durationMs: number): void;
  onContentChange(): void;
  /** The element that glides when a row arrives. */
  container: HTMLElement | null;
}

/** What a change of the content's height does. */
export type Policy = { kind: "follow" | "keep-visible" } | { kind: "keep-distance"; distance: number };

export const FOLLOW: Policy = { kind: "follow" };
export const KEEP_VISIBLE: Policy = { kind: "keep-visible" };

export type AnchorState = "none" | "pending" | "settled" | "cancelled";

export type ScrollState = ReturnType<typeof createScrollState>;

/** What the rules of one list's scrolling share. It changes at once, without a render. */
export function createScrollState(inputs: () => ScrollInputs) {
  let reportedFollowing: boolean | null = null;
  const state = {
    inputs,
    /** As the list last reported them. */
    metrics: { offsetY: 0, contentHeight: 0, viewportHeight: 0, bottomInset: 0 } as ScrollMetrics,
    following: true,
    policy: FOLLOW as Policy,
    anchor: "none" as AnchorState,
    /** Until this time an open message menu doesn't stop the list from following. */
    repinUntil: 0,
    highlightedId: createStore<string | null>(null),

    /** Following the end of the conversation, not just that of the loaded rows. */
    followsLatest: (): boolean => state.following && !inputs().hasNewer,
    indexOf: (messageId: string) => inputs().rows.findIndex((row) => row.id === messageId),

    /** A measured row's edges within the whole content. */
    rowEdges(index: number): { top: number; bottom: number } | null {
      const { list } = inputs();
      const layout = list?.itemLayout(index);
      if (!list || !layout) return null;
      const top = list.firstItemOffset() + layout.y;
      return { top, bottom: top + layout.height };
    },

    scrollUnlessThere(offset: number, animated: boolean, tolerance = 1) {
      const { list } = inputs();
      if (list && Math.abs(list.offset() - offset) > tolerance) list.scrollToOffset(offset, animated);
    },

    repin(endsGlide = false) {
      const { offsetY, contentHeight, viewportHeight } = state.metrics;
      traceGeometry("timeline_repin", { offsetY, contentHeight, viewport: viewportHeight });
      inputs().list?.scrollToEnd(false, endsGlide);
      state.metrics.offsetY = Math.max(0, contentHeight - viewportHeight);
    },

    reportFollowing() {
      reportedFollowing = state.followsLatest();
      inputs().onFollowingChange?.(reportedFollowing);
    },

    /** Compares with the last report, not with the last change: not every change is reported at once. */
    reportFollowingIfChanged() {
      if (reportedFollowing !== state.followsLatest()) state.reportFollowing();
    },
  };
  return state;
}
