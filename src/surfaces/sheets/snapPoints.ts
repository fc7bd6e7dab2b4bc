/** A height in points, or a text that gives a share of the window height in percent ("50%"). */
export type SnapPoint = number | string;

/** The snap points of sheets that show lists. */
export const LIST_SHEET_DETENTS: readonly SnapPoint[] = ["50%", "92%"];

/** What `settleTarget` answers when the sheet is to close. */
export const SETTLE_CLOSED = -1;

const PROJECTION_SECONDS = 0.12;
const CLOSE_BELOW_SHARE = 0.7;
const CLOSING_FLING_SPEED = 1350;
const CLOSING_FLING_REACH = 1.02;

/** Whole heights of at least 1 that fit the available room, strictly ascending. */
export function resolveSnapHeights(
  points: readonly SnapPoint[],
  windowHeight: number,
  availableHeight: number,
): number[] {
  const heights = points.map((point) => {
    const asked = typeof point === "number" ? point : (Number.parseFloat(point) / 100) * windowHeight;
    const height = Number.isFinite(asked) ? asked : windowHeight / 2;
    return Math.max(1, Math.min(Math.round(height), Math.round(availableHeight)));
  });
  return [...new Set(heights)].sort((a, b) => a - b);
}

/** The index of the height at which a released sheet settles; `velocityY` is in points a second, downwards. */
export function settleTarget(
  heights: readonly number[],
  visibleHeight: number,
  velocityY: number,
  closable: boolean,
): number {
  const lowest = heights[0] ?? 0;
  const projected = visibleHeight - velocityY * PROJECTION_SECONDS;
  const flungAway = velocityY > CLOSING_FLING_SPEED && visibleHeight <= CLOSING_FLING_REACH * lowest;
  if (closable && (projected < CLOSE_BELOW_SHARE * lowest || flungAway)) return SETTLE_CLOSED;
  const distances = heights.map((height) => Math.abs(height - projected));
  return Math.max(0, distances.indexOf(Math.min(...distances)));
}

/** Where a dragged sheet stands: it grows between its snaps, and below the lowest it slides instead. */
export function draggedPose(heights: readonly number[], wantedHeight: number, closable: boolean) {
  const lowest = heights[0] ?? 1;
  const visible = Math.min(heights.at(-1) ?? 1, closable ? wantedHeight : Math.max(lowest, wantedHeight));
  return { height: Math.max(lowest, visible), offset: Math.max(0, lowest - visible) };
}

/** The height at rest: the highest snap on a keyboard, else the one nearest to the index. */
export function restingHeight(heights: readonly number[], snapIndex: number, keyboardHeight: number): number {
  const last = heights.length - 1;
  return heights[keyboardHeight > 0 ? last : Math.min(snapIndex, last)] ?? heights[0] ?? 1;
}
