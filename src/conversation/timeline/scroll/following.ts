/** A list whose end is at most this far below its viewport counts as showing the latest message. */
export const NEAR_LATEST_THRESHOLD = 48;

export interface ScrollMetrics {
  offsetY: number;
  contentHeight: number;
  viewportHeight: number;
  /** Room below the content that still counts as content. */
  bottomInset: number;
}

/** How far the end lies below the viewport; zero or less at the end. */
export function distanceFromLatest(metrics: ScrollMetrics): number {
  return metrics.contentHeight + metrics.bottomInset - (metrics.offsetY + metrics.viewportHeight);
}

export function isNearLatest(metrics: ScrollMetrics): boolean {
  return distanceFromLatest(metrics) <= NEAR_LATEST_THRESHOLD;
}

/** Reaching the end by any means starts following; only the person's own scroll away from it stops it. */
export function nextFollowing(
  wasFollowing: boolean,
  metrics: ScrollMetrics,
  userScrolling: boolean,
): boolean {
  return isNearLatest(metrics) || (wasFollowing && !userScrolling);
}
