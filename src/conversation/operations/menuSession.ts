import { actionKeepsKeyboard } from "@/message/actions";
import type { MessageMenuSession } from "../cell/contexts";
import { createMenuTrace, type ScreenHeights } from "./menuTrace";

/** The count after a menu's report, and whether that was the first to open or the last to close. */
export function nextOpenMenus(count: number, change: "open" | "close") {
  return change === "open"
    ? { openMenus: count + 1, opened: count === 0, closed: false }
    : { openMenus: Math.max(0, count - 1), opened: false, closed: count === 1 };
}

/** Counts a screen's open message menus and lets go of its keyboard hold. A menu never takes the hold. */
export function createMessageMenuSession(
  releaseHold: () => void,
  heights: ScreenHeights,
): MessageMenuSession {
  let openMenus = 0;
  const trace = createMenuTrace(heights);
  function count(change: "open" | "close") {
    const next = nextOpenMenus(openMenus, change);
    openMenus = next.openMenus;
    return next;
  }
  return {
    onMenuOpen(measureAnchor) {
      if (count("open").opened) trace.open(measureAnchor);
    },
    onMenuClose() {
      if (count("close").closed) trace.close();
    },
    onMenuAction(action) {
      if (!actionKeepsKeyboard(action)) releaseHold();
      trace.settle();
    },
    release(reason) {
      releaseHold();
      if (reason !== "inactive" && reason !== "unmount") return;
      trace.cancel();
      openMenus = 0;
    },
    isMenuOpen: () => openMenus > 0,
    registerTimelineProbe: trace.setProbe,
  };
}
