import type { Viewport } from "@/design/layers/viewport";
import type { Rect } from "@/platform/window";

const REGULAR_WIDTH = 288;
const COMPACT_WIDTH = 208;
const MARGIN = 12;
const GAP = 9.6;
const ARROW_END_DISTANCE = 22;
export const ARROW_SIZE = 16;

export interface CalloutPlacement {
  left: number;
  top: number;
  width: number;
  /** Whether the card stands below its anchor, so that its arrow points up. */
  below: boolean;
  /** The left edge of the arrow's square inside the card. */
  arrowLeft: number;
}

/** Centred on the anchor, below it where the card fits; `height` is null until the card was measured. */
export function placeCallout(
  anchor: Rect,
  height: number | null,
  viewport: Viewport,
  compact: boolean,
): CalloutPlacement {
  const width = Math.min(compact ? COMPACT_WIDTH : REGULAR_WIDTH, viewport.width - 2 * MARGIN);
  const centre = anchor.x + anchor.width / 2;
  const left = Math.min(Math.max(centre - width / 2, MARGIN), viewport.width - width - MARGIN);
  const under = anchor.y + anchor.height + GAP;
  const below = height === null || under + height <= viewport.height - viewport.insets.bottom - MARGIN;
  const top = below ? under : Math.max(viewport.insets.top + MARGIN, anchor.y - GAP - height);
  const arrowLeft = Math.min(
    Math.max(centre - left - ARROW_SIZE / 2, ARROW_END_DISTANCE),
    width - ARROW_SIZE - ARROW_END_DISTANCE,
  );
  return { left, top, width, below, arrowLeft };
}
