import { type RefObject, useEffect, useImperativeHandle, useLayoutEffect, useState } from "react";
import { useLatestCallback } from "@/lib/useLatestCallback";
import { appState } from "@/platform/appState";
import type { TimelineListHandle } from "../list/listTypes";
import type { RowListOptions } from "../timelineProps";
import type { ScrollInputs } from "./scrollState";
import { createTimelineScroll, type TimelineScroll } from "./timelineScroll";

interface TimelineScrollOptions
  extends Omit<ScrollInputs, "list" | "container">,
    Pick<RowListOptions, "followHandleRef"> {
  listRef: RefObject<TimelineListHandle | null>;
  containerRef: RefObject<HTMLElement | null>;
}

/** The scrolling of one row list, kept in step with its renders. */
export function useTimelineScroll(options: TimelineScrollOptions): TimelineScroll {
  const { listRef, containerRef, change, focusedIndex, active, hasNewer, menuSession, onFollowingChange } =
    options;
  const inputs = useLatestCallback(() => ({
    ...options,
    list: listRef.current,
    container: containerRef.current,
  }));
  const [scroll] = useState(() => createTimelineScroll(inputs, focusedIndex >= 0));

  // Layout effects, because the list reports right after the commit and must find all this in place.
  useLayoutEffect(() => scroll.onRowsChanged(change, focusedIndex), [scroll, change, focusedIndex]);
  useLayoutEffect(() => scroll.onActiveChanged(active), [scroll, active]);
  useLayoutEffect(() => scroll.reportFollowing(), [scroll, hasNewer, onFollowingChange]);
  useLayoutEffect(() => scroll.stop, [scroll]);
  useImperativeHandle(options.followHandleRef, () => scroll.handle, [scroll]);

  useEffect(() => {
    menuSession.registerTimelineProbe(scroll.probe);
    return () => menuSession.registerTimelineProbe(null);
  }, [scroll, menuSession]);

  // A hidden page draws no frames, so whatever arrived meanwhile has yet to be followed.
  useEffect(() => {
    if (active)
      return appState.subscribe(() => appState.getSnapshot() === "active" && scroll.onActiveChanged(true));
  }, [scroll, active]);

  return scroll;
}
