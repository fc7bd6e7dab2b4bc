import { clamp } from "@/lib/clamp";
import type { CropRect } from "@/media/editing/imageEdits";

export const AVATAR_SIDE = 512;
export const AVATAR_MAX_ZOOM = 4;

/** Zoom 1 is the largest square that fits the photo. The centre is in fractions of its width and height. */
export interface AvatarCrop {
  zoom: number;
  cx: number;
  cy: number;
}

export const START_CROP: AvatarCrop = { zoom: 1, cx: 0.5, cy: 0.5 };

/** The crop's square, held inside a photo of `w` × `h` pixels. */
export function avatarCropRect(w: number, h: number, { zoom, cx, cy }: AvatarCrop): CropRect {
  const side = Math.min(w, h) / zoom;
  const [width, height] = [side / w, side / h];
  return { x: clamp(cx - width / 2, 0, 1 - width), y: clamp(cy - height / 2, 0, 1 - height), width, height };
}

/** The nearest crop whose zoom is allowed and whose square lies inside the photo. */
export function settleCrop(w: number, h: number, crop: AvatarCrop): AvatarCrop {
  const zoom = clamp(crop.zoom, 1, AVATAR_MAX_ZOOM);
  const { x, y, width, height } = avatarCropRect(w, h, { ...crop, zoom });
  return { zoom, cx: x + width / 2, cy: y + height / 2 };
}

/** The photo follows a finger that moved by `dx` and `dy` over a frame of `frameSide`. */
export function panAvatarCrop(
  w: number,
  h: number,
  crop: AvatarCrop,
  dx: number,
  dy: number,
  frameSide: number,
) {
  const { width, height } = avatarCropRect(w, h, crop);
  const [cx, cy] = [crop.cx - (dx / frameSide) * width, crop.cy - (dy / frameSide) * height];
  return settleCrop(w, h, { ...crop, cx, cy });
}

export const zoomAvatarCrop = (w: number, h: number, crop: AvatarCrop, factor: number) =>
  settleCrop(w, h, { ...crop, zoom: crop.zoom * factor });

/** Where to draw the whole photo so that the crop fills a square frame. */
export function avatarImageFrame(w: number, h: number, crop: AvatarCrop, frameSide: number) {
  const rect = avatarCropRect(w, h, crop);
  const [width, height] = [frameSide / rect.width, frameSide / rect.height];
  return { width, height, left: -rect.x * width, top: -rect.y * height };
}
