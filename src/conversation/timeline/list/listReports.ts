import { monotonicNow } from "@/platform/idle";
import type { ListGeometry } from "./geometry";
import type { ListListener, ListScroll } from "./listTypes";

/** An end is near within this share of the viewport. */
const END_ZONE = 0.25;

/** Remembers what the listener was last told, and tells it what has changed since. */
export function createListReports(geometry: ListGeometry, offset: () => number, listener: ListListener) {
  const { frame } = geometry;
  const createdAt = monotonicNow();
  const told = { viewport: 0, content: 0, offset: -1, rendered: false, nearStart: false, nearEnd: false };
  let committed = false;
  let gliding = false;
  let toldFooter = 0;

  function scroll(by: ListScroll["by"]) {
    told.offset = offset();
    gliding = by === "glide";
    listener.onScroll({
      offsetY: told.offset,
      contentHeight: geometry.contentHeight(),
      viewportHeight: frame.viewport,
      by,
    });
  }

  function ends() {
    const zone = frame.viewport * END_ZONE;
    const { nearStart, nearEnd } = told;
    told.nearStart = offset() <= zone;
    told.nearEnd = geometry.offsetOf("end") - offset() <= zone;
    if (told.nearStart && !nearStart) listener.onNearStart();
    if (told.nearEnd && !nearEnd) listener.onNearEnd();
  }

  /** The commit goes before the height: the listener must still know how far the old end was. */
  function sizes() {
    if (told.viewport !== frame.viewport) {
      told.viewport = frame.viewport;
      listener.onViewportHeight(told.viewport);
    }
    if (committed) {
      committed = false;
      listener.onLayoutCommit();
    }
    if (told.content !== geometry.contentHeight() || toldFooter !== frame.footer) {
      toldFooter = frame.footer;
      told.content = geometry.contentHeight();
      listener.onContentHeight(told.content);
    }
  }

  return {
    scroll,
    sizes,
    noteCommit() {
      committed = true;
    },
    forgetEnds() {
      told.nearStart = false;
      told.nearEnd = false;
    },
    position(by: ListScroll["by"]) {
      // The last steps of a glide are too small to change the offset, yet its end must be told.
      if (told.offset !== offset() || (gliding && by !== "glide")) scroll(by);
      if (!told.rendered) {
        told.rendered = true;
        listener.onFirstRender(monotonicNow() - createdAt);
      }
      ends();
    },
  };
}
