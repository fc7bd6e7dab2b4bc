import { inkOn } from "@/design/theme/penColors";
import { clamp } from "@/lib/clamp";
import type { DrawnLabel } from "@/platform/files/drawing";
import type { Point } from "@/platform/measure";
import type { Size } from "@/platform/window";
import type { ImageEdits } from "../imageEdits";
import { remapStrokes } from "../strokes";

/** Only the system's fonts: the worker that writes the file has none of the page's. */
export const TEXT_FONTS = {
  plain: { weight: 500, family: "system-ui, sans-serif" },
  serif: { weight: 500, family: "serif" },
  bold: { weight: 700, family: "system-ui, sans-serif" },
} as const;

export interface TextLook {
  color: string;
  style: keyof typeof TEXT_FONTS;
  /** The text stands on a plate of its colour. */
  background: boolean;
}

/** Its place is in fractions of the picture as its edits show it, and its size of that picture's width. */
export interface TextOverlay extends TextLook, Point {
  id: string;
  text: string;
  size: number;
}

const DEFAULT_TEXT_SIZE = 0.07;
const MIN_TEXT_SIZE = 0.03;
const MAX_TEXT_SIZE = 0.2;
const HIT_RADIUS = 0.14;

const allowedSize = (size: number) => clamp(size, MIN_TEXT_SIZE, MAX_TEXT_SIZE);

export function newText(id: string, { color, style, background }: TextLook): TextOverlay {
  return { id, text: "", color, style, background, x: 0.5, y: 0.5, size: DEFAULT_TEXT_SIZE };
}

export function moveText(overlay: TextOverlay, dx: number, dy: number): TextOverlay {
  return { ...overlay, x: clamp(overlay.x + dx, 0, 1), y: clamp(overlay.y + dy, 0, 1) };
}

export function scaleText(overlay: TextOverlay, factor: number): TextOverlay {
  return {
    ...overlay,
    size: allowedSize(overlay.size * (Number.isFinite(factor) && factor > 0 ? factor : 1)),
  };
}

/** The nearest text within reach of a touch. */
export function textAt(texts: readonly TextOverlay[], at: Point): TextOverlay | undefined {
  const distance = ({ x, y }: Point) => Math.hypot(x - at.x, y - at.y);
  return texts.filter((text) => distance(text) <= HIT_RADIUS).sort((a, b) => distance(a) - distance(b))[0];
}

/** Keeps each text over its spot of the picture when the edits change. */
export function remapTexts(texts: readonly TextOverlay[], from: ImageEdits, to: ImageEdits, source: Size) {
  return texts.map((text): TextOverlay => {
    const dot = { color: text.color, width: text.size, points: [[text.x, text.y] as const] };
    const [moved = dot] = remapStrokes([dot], from, to, source);
    const [x, y] = moved.points[0] ?? [text.x, text.y];
    return { ...text, x, y, size: allowedSize(moved.width) };
  });
}

/** The text on a surface of that size: the same for the screen and for the saved file. */
export function labelOf(overlay: TextOverlay, { width, height }: Size): DrawnLabel {
  const { text, color, background } = overlay;
  const size = Math.max(8, overlay.size * width);
  return {
    text,
    color: background ? inkOn(color) : color,
    plate: background ? color : null,
    font: { ...TEXT_FONTS[overlay.style], size },
    centerX: overlay.x * width,
    top: overlay.y * height - size,
    maxWidth: 0.9 * width,
  };
}
