import { clamp } from "@/lib/clamp";
import type { Size } from "@/platform/window";

/** The square around the "+" button, in the frame's coordinates. A `y` below 0 means that it isn't measured yet. */
export interface MorphOrigin {
  x: number;
  y: number;
  size: number;
}

export interface MorphInputs {
  origin: MorphOrigin;
  progress: number;
  keyboardHeight: number;
  /** The share of the keyboard's height that the open surface may cover. */
  keyboardFraction: number;
  menuWidth: number;
  menuHeight: number;
  windowWidth: number;
  /** Without it the surface has no least height. */
  windowHeight?: number;
  /** The open surface stays below this. */
  topInset: number;
}

const MARGIN = 8;
const OPEN_RADIUS = 30;

export const mix = (from: number, to: number, progress: number) => from + (to - from) * progress;

/** The surface's frame on its way from the button's circle to the open menu, which grows upwards. */
export function morphToolsGeometry(inputs: MorphInputs) {
  const { origin, menuWidth, menuHeight, windowWidth, windowHeight = 0, topInset } = inputs;
  const { size } = origin;
  const progress = clamp(inputs.progress, 0, 1);
  const bottom = origin.y + size;
  const overlap = Math.min(
    Math.max(0, inputs.keyboardHeight) * clamp(inputs.keyboardFraction, 0, 1),
    menuHeight * 0.4,
  );
  const room = Math.max(bottom + overlap - topInset - MARGIN, windowHeight * 0.3);
  const openWidth = Math.max(size, Math.min(menuWidth, windowWidth - 2 * MARGIN));
  const openLeft = Math.max(MARGIN, Math.min(origin.x, windowWidth - openWidth - MARGIN));
  const height = mix(size, Math.max(size, Math.min(menuHeight, room)), progress);
  return {
    left: mix(origin.x, openLeft, progress),
    top: bottom + overlap * progress - height,
    width: mix(size, openWidth, progress),
    height,
    radius: mix(size / 2, OPEN_RADIUS, progress),
    menuOpacity: clamp((progress - 0.1) / 0.35, 0, 1),
  };
}

/** What the menu and a panel ask for. `menuHeight` serves until the rows have been measured. */
export function toolsSizes(frame: Size, fontScale: number, rows: number) {
  const scale = clamp(fontScale, 1, 2);
  return {
    scale,
    menuWidth: Math.min(frame.width - 32, scale > 1.3 ? 360 : 320),
    menuHeight: 16 + rows * 60 * scale,
    galleryWidth: frame.width - 2 * MARGIN,
    galleryHeight: Math.min(490 * scale, frame.height * 0.64),
  };
}
