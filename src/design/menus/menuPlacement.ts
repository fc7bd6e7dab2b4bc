import type { Rect } from "@/platform/window";
import type { Viewport } from "../layers/viewport";

const CARD_WIDTH = 256;
const MARGIN = 8;
const GAP = 4;
const LEAST_HEIGHT = 50;
/** The card's inner space above and below its rows, together. */
const INNER_SPACE = 24;

export interface MenuPlacement {
  left: number;
  top: number;
  width: number;
  maxListHeight: number;
  /** The point of the card from which it grows. */
  origin: { x: number; y: number };
}

const whole = (value: number) => (Number.isFinite(value) ? Math.round(value) : 0);

/** Below the anchor where the card fits, else above it; `height` is null until the card was measured. */
export function placeMenu(
  anchor: Rect,
  height: number | null,
  viewport: Viewport,
  keyboardHeight: number,
  fontScale = 1,
): MenuPlacement {
  // The card widens with its titles, so that few of them need a second line.
  const width = Math.min(CARD_WIDTH * Math.max(fontScale, 1), viewport.width - 2 * MARGIN);
  const left = Math.min(Math.max(anchor.x + anchor.width - width, MARGIN), viewport.width - width - MARGIN);
  const topLimit = viewport.insets.top + MARGIN;
  const bottomLimit = viewport.height - Math.max(viewport.insets.bottom, keyboardHeight) - MARGIN;
  let top = anchor.y + anchor.height + GAP;
  if (height !== null && top + height > bottomLimit) {
    top = Math.max(topLimit, Math.min(anchor.y - GAP, bottomLimit) - height);
  }
  return {
    left,
    top,
    width,
    maxListHeight: Math.max(LEAST_HEIGHT, bottomLimit - topLimit - INNER_SPACE),
    origin: {
      x: whole(Math.min(Math.max(anchor.x + anchor.width / 2 - left, 0), width)),
      y: whole(top >= anchor.y ? 0 : (height ?? 0)),
    },
  };
}

export interface Spotlight {
  radius: number;
  scale: number;
}

/** The clear hole in the scrim: the anchor, grown about its centre. */
export function spotlightHole(anchor: Rect, { radius, scale }: Spotlight) {
  return {
    left: anchor.x - (anchor.width * (scale - 1)) / 2,
    top: anchor.y - (anchor.height * (scale - 1)) / 2,
    width: anchor.width * scale,
    height: anchor.height * scale,
    borderRadius: radius * scale,
  };
}
