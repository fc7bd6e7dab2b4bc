/** The share of the visible height that stays above an anchored row. */
export const UPPER_PLACEMENT = 0.2;

export interface AnchorMeasures {
  firstItemOffset: number;
  /** Counted from the first item's top. */
  itemY: number;
  itemHeight: number;
  viewportHeight: number;
  obscuredTop?: number;
  obscuredBottom: number;
  gap: number;
  contentHeight: number;
  bottomInset: number;
  placement: "upper" | "bottom";
}

/**
 * The offset that shows an item a fifth down the visible height, or just above the dock when it is too tall for that.
 * One that is taller than all of the visible height shows its top.
 */
export function computeExactAnchorOffset(measures: AnchorMeasures): number {
  const { itemHeight, viewportHeight, obscuredTop = 0, obscuredBottom, gap } = measures;
  const top = measures.firstItemOffset + measures.itemY;
  const visible = viewportHeight - obscuredTop - obscuredBottom - gap;
  const fitsAbove = measures.placement === "upper" && visible > 0 && itemHeight <= (visible * 2) / 3;
  const offset = fitsAbove
    ? top - (obscuredTop + Math.max(3 * gap, UPPER_PLACEMENT * visible))
    : Math.min(top + itemHeight - (viewportHeight - obscuredBottom - gap), top - obscuredTop - gap);
  return Math.max(0, Math.min(offset, measures.contentHeight + measures.bottomInset - viewportHeight));
}
