import { nextFollowing, type ScrollMetrics } from "../timeline/scroll/following";

/** Rows that size themselves this soon after the first filling belong to it, and land without animation. */
const FIRST_FOLLOW_MS = 600;

export interface FollowedList {
  scrollToEnd(animated: boolean): void;
  scrollTo(offsetY: number): void;
  now(): number;
}

/** When a focus view's list keeps to its end. With `anchoring` it starts at a row instead, if one comes. */
export function createFocusFollow(list: FollowedList, anchoring: boolean) {
  let awaitsAnchor = anchoring;
  let pendingFollow = true;
  let followsEnd = true;
  let userScrolling = false;
  let contentHeight = 0;
  let viewportHeight = 0;
  let firstFollowAt: number | null = null;

  function viewportChanged(height: number): void {
    const changed = viewportHeight !== 0 && viewportHeight !== height;
    viewportHeight = height;
    if (changed && followsEnd) list.scrollToEnd(false);
  }

  return {
    viewportChanged,

    /** Brings the point at `bottom` of the content to the viewport's bottom, once. Null if it can't be measured. */
    anchor(bottom: number | null, height: number): void {
      if (!awaitsAnchor) return;
      awaitsAnchor = false;
      if (bottom === null) return;
      pendingFollow = false;
      followsEnd = false;
      list.scrollTo(Math.max(0, bottom - height));
    },

    /** The rows report their first layout before the content does, so a row that hasn't by now isn't there. */
    contentChanged(height: number): void {
      const previous = contentHeight;
      contentHeight = height;
      awaitsAnchor = false;
      const grewInPlace = previous > 0 && height > previous && followsEnd && !userScrolling;
      if (!pendingFollow && !grewInPlace) return;
      pendingFollow = false;
      followsEnd = true;
      if (height > 0) firstFollowAt ??= list.now();
      list.scrollToEnd(previous > 0 && list.now() - (firstFollowAt ?? 0) >= FIRST_FOLLOW_MS);
    },

    /** Something was added that is to be seen, wherever the list stands. */
    followNextChange(): void {
      pendingFollow = true;
    },

    stay(): void {
      pendingFollow = false;
      followsEnd = false;
    },

    scrolled(metrics: ScrollMetrics): void {
      viewportChanged(metrics.viewportHeight);
      followsEnd = nextFollowing(followsEnd, metrics, userScrolling);
    },

    userScrollStarted(): void {
      userScrolling = true;
      pendingFollow = false;
      awaitsAnchor = false;
    },

    userScrollEnded(): void {
      userScrolling = false;
    },
  };
}
