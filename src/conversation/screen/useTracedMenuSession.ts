/*
 * Measures the viewport and the dock for the message menu's session and writes each size to the
 * geometry trace. The session reads the heights through getters, while `watchLayout` feeds the
 * same object from size observers. Window height and bottom inset go to the trace alone.
 */
import { useEffect, useState } from "react";
import { traceGeometry } from "@/diagnostics/geometryTrace";
import { together } from "@/lib/listen";
import { useLatestCallback } from "@/lib/useLatestCallback";
import { observeSize } from "@/platform/measure";
import { frameSize, safeAreaInsets } from "@/platform/window";
import { useMessageMenuSession } from "../operations/useMessageMenuSession";

type Part = "viewport" | "dock";

function createHeights() {
  // A plain object: a new height causes no render, and both read 0 until their part is first
  // measured.
  const heights = { viewport: 0, dock: 0 };
  return {
    viewportHeight: () => heights.viewport,
    dockHeight: () => heights.dock,
    watch: (part: Part, element: HTMLElement, isMenuOpen: () => boolean) =>
      observeSize(element, ({ height }) => {
        heights[part] = height;
        traceGeometry(`${part}_layout`, { height, y: element.offsetTop, menuOpen: isMenuOpen() });
      }),
  };
}

function traceWindow(): () => void {
  const record = () =>
    traceGeometry("window", {
      height: frameSize.getSnapshot().height,
      safeBottom: safeAreaInsets.getSnapshot().bottom,
    });
  // The subscriptions report later changes, so the values at the start are recorded by hand.
  record();
  return together(frameSize.subscribe(record), safeAreaInsets.subscribe(record));
}

/** The screen's menu session, and the layout that its cycles are judged by in the geometry trace. */
export function useTracedMenuSession() {
  // Created once per mounted screen, so that the session and the observers keep sharing one
  // object.
  const [heights] = useState(createHeights);
  const { session, hold } = useMessageMenuSession(heights);
  useEffect(traceWindow, []);
  /** Follows that part's size until the returned function is called. */
  const watchLayout = useLatestCallback((part: Part, element: HTMLElement | null) =>
    element ? heights.watch(part, element, session.isMenuOpen) : () => {},
  );
  return { menuSession: session, hold, watchLayout };
}

export type WatchLayout = ReturnType<typeof useTracedMenuSession>["watchLayout"];
