import type { ImageStep } from "@/platform/files/manipulateImage";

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
