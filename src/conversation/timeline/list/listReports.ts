import { monotonicNow } from "@/platform/idle";
import type { ListGeometry } from "./geometry";
import type { ListListener, ListScroll } from "./listTypes";

/** An end is near within this share of the viewport. */
const END_ZONE = 0.25;

/** Reports to the listener only what has changed since the last report. */
export function createListReports(geometry: ListGeometry, offset: () => number, listener: ListListener) {
  const { table, frame } = geometry;
  const createdAt = monotonicNow();
  const reported = {
    viewport: 0,
    content: 0,
    rows: 0,
    footer: 0,
    offset: -1,
    rendered: false,
    nearStart: false,
    nearEnd: false,
  };
  let committed = false;
  let gliding = false;

  function scroll(by: ListScroll["by"]) {
    reported.offset = offset();
    gliding = by === "glide";
    listener.onScroll({
      offsetY: reported.offset,
      contentHeight: geometry.contentHeight(),
      viewportHeight: frame.viewport,
      by,
    });
  }

  function ends() {
    const zone = frame.viewport * END_ZONE;
    const { nearStart, nearEnd } = reported;
    reported.nearStart = offset() <= zone;
    reported.nearEnd = geometry.offsetOf("end") - offset() <= zone;
    if (reported.nearStart && !nearStart) listener.onNearStart();
    if (reported.nearEnd && !nearEnd) listener.onNearEnd();
  }

  /** The commit goes before the height: the listener must still know how far the old end was. */
  function sizes() {
    if (reported.viewport !== frame.viewport) {
      reported.viewport = frame.viewport;
      listener.onViewportHeight(reported.viewport);
    }
    if (committed) {
      committed = false;
      listener.onLayoutCommit();
    }
    const [content, rows, { footer }] = [geometry.contentHeight(), table.total(), frame];
    if (reported.content !== content || reported.rows !== rows || reported.footer !== footer) {
      Object.assign(reported, { content, rows, footer });
      listener.onContentHeight(content);
    }
  }

  return {
    scroll,
    sizes,
    noteCommit() {
      committed = true;
    },
    forgetEnds() {
      reported.nearStart = false;
      reported.nearEnd = false;
    },
    position(by: ListScroll["by"]) {
      // The last steps of a glide are too small to change the offset, yet its end must be reported.
      if (reported.offset !== offset() || (gliding && by !== "glide")) scroll(by);
      if (!reported.rendered) {
        reported.rendered = true;
        listener.onFirstRender(monotonicNow() - createdAt);
      }
      ends();
    },
  };
}
