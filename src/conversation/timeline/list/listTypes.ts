import type { ScrollSource } from "../scroll/userScroll";
import type { Insets, RowLine } from "./geometry";
import type { RowRange } from "./heightTable";

export interface ListScroll {
  offsetY: number;
  contentHeight: number;
  viewportHeight: number;
  /** "glide" is a step on the way of an animated scroll; its last step, like every other write, is "list". */
  by: "person" | "list" | "glide";
}

/** What the list reports: for one change in this order, after the rows are measured and before the paint. */
export interface ListListener {
  onViewportHeight(height: number): void;
  onLayoutCommit(): void;
  /** Also when something has changed in content that is shorter than the viewport. */
  onContentHeight(height: number): void;
  onScroll(scroll: ListScroll): void;
  onFirstRender(durationMs: number): void;
  /** On coming within a quarter of the viewport, and again when the rows have changed. */
  onNearStart(): void;
  onNearEnd(): void;
  onDragStart(source: ScrollSource): void;
}

export interface ItemLayout {
  /** Counted from the first item's top. */
  y: number;
  height: number;
}

export interface TimelineListHandle {
  /** The viewport's top within the whole content. */
  offset(): number;
  /** What stands above the first item. */
  firstItemOffset(): number;
  /** What stands below the last item. */
  footerHeight(): number;
  /** Null until the item has been measured. */
  itemLayout(index: number): ItemLayout | null;
  visibleRange(): RowRange;
  /** Whether the person, or an animated scroll, is moving the list. */
  isMoving(): boolean;
  /** Whether a finger lies on the list, even if it moves nothing. */
  isHeld(): boolean;
  /** Holds this line of the item where it is now, until the list is scrolled. */
  holdItem(index: number, line: RowLine): void;
  /** How far the list must scroll, at least, to show the item whole, or the top of a taller one; 0 in view. */
  wayToItem(index: number, insets: Insets): number;
  /** Goes that way as a scroll of the person's own, unless `scrollToIndex` is on its way to another item. */
  revealItem(index: number, insets: Insets): void;
  /** Reports again whether an end is near. */
  recheckEnds(): void;
  scrollToOffset(y: number, animated: boolean): void;
  /** Without animation it leaves a glide of the person's alone, unless that is to end. */
  scrollToEnd(animated: boolean, endsGlide?: boolean): void;
  /** Resolves when the item rests in place; rejects when it goes away or another scroll takes over. */
  scrollToIndex(index: number, options: { viewPosition: 0 | 0.5 | 1; animated: boolean }): Promise<void>;
}
