import { clamp } from "@/lib/clamp";
import type { ImageStep } from "@/platform/files/manipulateImage";
import type { Size } from "@/platform/window";

/** In fractions of the turned and mirrored picture. */
export interface CropRect {
  x: number;
  y: number;
  width: number;
  height: number;
}

/** Applied in this order: the turn clockwise, the mirror, the crop. */
export interface ImageEdits {
  rotation: 0 | 90 | 180 | 270;
  flipped: boolean;
  /** Null is the whole picture. */
  crop: CropRect | null;
}

export const NO_EDITS: ImageEdits = { rotation: 0, flipped: false, crop: null };

export const FULL_CROP: CropRect = { x: 0, y: 0, width: 1, height: 1 };

/** In the order in which a touch catches them. */
export const CORNERS = ["tl", "tr", "bl", "br"] as const;
export type Corner = (typeof CORNERS)[number];

const MIN_CROP_SIDE = 0.1;

export const isEdited = ({ rotation, flipped, crop }: ImageEdits): boolean =>
  rotation !== 0 || flipped || crop !== null;

export function rotatedBy(rotation: ImageEdits["rotation"], turns: number): ImageEdits["rotation"] {
  return (((((rotation / 90 + turns) % 4) + 4) % 4) * 90) as ImageEdits["rotation"];
}

export function isFullCrop(crop: CropRect | null): boolean {
  return !crop || (crop.x <= 0.001 && crop.y <= 0.001 && crop.width >= 0.999 && crop.height >= 0.999);
}

/** The largest crop in the middle of a picture of this size that is `aspect` times as wide as high. */
export function centeredCrop(width: number, height: number, aspect: number): CropRect {
  const shape = width / height;
  const size = { width: Math.min(1, aspect / shape), height: Math.min(1, shape / aspect) };
  return { x: (1 - size.width) / 2, y: (1 - size.height) / 2, ...size };
}

export function moveCrop(crop: CropRect, dx: number, dy: number): CropRect {
  return { ...crop, x: clamp(crop.x + dx, 0, 1 - crop.width), y: clamp(crop.y + dy, 0, 1 - crop.height) };
}

/** Moves one corner, and leaves the opposite edges where they are. */
export function resizeCrop(crop: CropRect, corner: Corner, dx: number, dy: number): CropRect {
  function along(start: number, length: number, movesStart: boolean, by: number): [number, number] {
    const end = start + length;
    if (!movesStart) return [start, Math.max(start + MIN_CROP_SIDE, Math.min(1, end + by)) - start];
    const moved = Math.min(end - MIN_CROP_SIDE, Math.max(0, start + by));
    return [moved, end - moved];
  }
  const [x, width] = along(crop.x, crop.width, corner[1] === "l", dx);
  const [y, height] = along(crop.y, crop.height, corner[0] === "t", dy);
  return { x, y, width, height };
}

/** The size at which the edited picture fills the box, with the scale from its pixels. */
export function fittedSize(source: Size, edits: ImageEdits, box: Size, cropped: boolean) {
  const turned = rotatedSize(source.width, source.height, edits.rotation);
  const crop = (cropped && edits.crop) || FULL_CROP;
  const [width, height] = [turned.width * crop.width, turned.height * crop.height];
  const scale = Math.max(0, Math.min(box.width / width, box.height / height));
  return { width: Math.round(width * scale), height: Math.round(height * scale), scale, turned, crop };
}

export function rotatedSize(width: number, height: number, rotation: ImageEdits["rotation"]) {
  return rotation % 180 === 0 ? { width, height } : { width: height, height: width };
}

/** The steps that make the edited picture from one of this size. A crop keeps at least one pixel. */
export function planActions(
  width: number,
  height: number,
  { rotation, flipped, crop }: ImageEdits,
): ImageStep[] {
  const steps: ImageStep[] = [];
  if (rotation !== 0) steps.push({ rotate: rotation });
  if (flipped) steps.push({ flip: "horizontal" });
  if (!crop) return steps;
  const turned = rotatedSize(width, height, rotation);
  const originX = Math.max(0, Math.round(crop.x * turned.width));
  const originY = Math.max(0, Math.round(crop.y * turned.height));
  const length = (share: number, whole: number, origin: number) =>
    Math.max(1, Math.min(whole - origin, Math.round(share * whole)));
  const size = {
    width: length(crop.width, turned.width, originX),
    height: length(crop.height, turned.height, originY),
  };
  return [...steps, { crop: { originX, originY, ...size } }];
}
