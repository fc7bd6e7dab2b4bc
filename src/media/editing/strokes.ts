import type { DrawnPath } from "@/platform/files/drawing";
import type { Size } from "@/platform/window";
import { FULL_CROP, type ImageEdits, rotatedBy, rotatedSize } from "./imageEdits";

export type StrokePoint = readonly [x: number, y: number];

/** In fractions of the picture as its edits show it; the width too, of that picture's width. */
export interface Stroke {
  color: string;
  width: number;
  /** After a crop some may lie outside. */
  points: readonly StrokePoint[];
}

export const DRAWING_WIDTHS = [0.006, 0.012, 0.024] as const;

function turned([x, y]: StrokePoint, rotation: ImageEdits["rotation"]): StrokePoint {
  if (rotation === 90) return [1 - y, x];
  if (rotation === 180) return [1 - x, 1 - y];
  return rotation === 270 ? [y, 1 - x] : [x, y];
}

function toVisible(point: StrokePoint, { rotation, flipped, crop }: ImageEdits): StrokePoint {
  const [x, y] = turned(point, rotation);
  const part = crop ?? FULL_CROP;
  return [((flipped ? 1 - x : x) - part.x) / part.width, (y - part.y) / part.height];
}

function toSource([x, y]: StrokePoint, { rotation, flipped, crop }: ImageEdits): StrokePoint {
  const part = crop ?? FULL_CROP;
  const across = part.x + x * part.width;
  return turned([flipped ? 1 - across : across, part.y + y * part.height], rotatedBy(0, -rotation / 90));
}

/** Keeps each stroke on its spot of the picture, and as thick, when the edits change. */
export function remapStrokes(strokes: readonly Stroke[], from: ImageEdits, to: ImageEdits, source: Size) {
  const visibleWidth = ({ rotation, crop }: ImageEdits) =>
    rotatedSize(source.width, source.height, rotation).width * (crop?.width ?? 1);
  return strokes.map(
    ({ color, width, points }): Stroke => ({
      color,
      width: (width * visibleWidth(from)) / visibleWidth(to),
      points: points.map((point) => toVisible(toSource(point, from), to)),
    }),
  );
}

/** SVG path data that curves through the middles between the points. One point makes a dot. */
export function strokePath({ points }: Stroke, width: number, height: number): string {
  const scaled = points.map(([x, y]) => [x * width, y * height] as const);
  const steps = scaled.map(([x, y], index) => {
    const next = scaled[index + 1];
    if (index === 0) return next ? `M${x},${y}` : `M${x},${y} L${x + 0.1},${y + 0.1}`;
    return next ? `Q${x},${y} ${(x + next[0]) / 2},${(y + next[1]) / 2}` : `L${x},${y}`;
  });
  return steps.join(" ");
}

/** The stroke on a surface of that size: the same for the screen and for the saved file. */
export function drawnPath(stroke: Stroke, { width, height }: Size): DrawnPath {
  const lineWidth = Math.max(1, stroke.width * width);
  return { data: strokePath(stroke, width, height), color: stroke.color, lineWidth };
}
