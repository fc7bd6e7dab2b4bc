import type { Drawing } from "@/platform/files/drawing";
import { type ImageFormat, type ImageStep, manipulateImage } from "@/platform/files/manipulateImage";
import { measureImage, type PixelSize } from "@/platform/files/measureMedia";
import { holdFile, readFile } from "@/platform/files/pageFiles";
import type { ImageFile } from "../import/systemMedia";
import { type CropRect, type ImageEdits, isEdited, NO_EDITS, planActions, rotatedSize } from "./imageEdits";

/** What an edit hands to its owner. Its address lasts until `releaseFile`. */
export type EditedImageFile = ImageFile;

const AVATAR_FORMAT = { type: "image/jpeg", quality: 0.9 } as const;

const EDIT_QUALITY = 0.92;
/** Of a picture that is drawn on. */
const MAX_COMPOSITE_SIDE = 2048;
const EXTENSION = /\.[a-z0-9]{1,5}$/i;

const withoutExtension = (name: string) => name.replace(EXTENSION, "");

async function readPicture(uri: string): Promise<Blob> {
  const picture = await readFile(uri);
  if (!picture) throw new Error("the picture is missing");
  return picture;
}

async function render(
  source: Blob,
  steps: readonly ImageStep[],
  format: ImageFormat,
  name: string,
  drawing?: Drawing,
): Promise<EditedImageFile> {
  const { content, width, height } = await manipulateImage(source, steps, format, drawing);
  return { uri: holdFile(content, name || "foto"), width, height, mimeType: format.type, name };
}

function compositeSize(source: PixelSize, edits: ImageEdits): PixelSize {
  const last = planActions(source.width, source.height, edits).at(-1);
  const base = last && "crop" in last ? last.crop : rotatedSize(source.width, source.height, edits.rotation);
  const scale = Math.min(1, MAX_COMPOSITE_SIDE / Math.max(base.width, base.height));
  const scaled = (length: number) => Math.max(1, Math.round(length * scale));
  return { width: scaled(base.width), height: scaled(base.height) };
}

/**
 * Makes the edited picture a new file, with every pixel unless it is drawn on. `draw` is given the size of the
 * result. Rejects when the picture can't be read.
 */
export async function renderEditedImage(
  { uri, mimeType, displayName }: { uri: string; mimeType: string; displayName: string },
  edits: ImageEdits,
  draw?: (size: PixelSize) => Drawing,
): Promise<EditedImageFile> {
  const picture = await readPicture(uri);
  // Not the size on record, which another decoder may have taken before the photo was stood upright.
  const size = await measureImage(picture);
  const png = mimeType === "image/png";
  const format = { type: png ? "image/png" : "image/jpeg", quality: EDIT_QUALITY } as const;
  const extension = png ? ".png" : ".jpg";
  const name = isEdited(edits)
    ? `${withoutExtension(displayName) || "foto"}${extension}`
    : displayName.replace(EXTENSION, extension);
  const steps = planActions(size.width, size.height, edits);
  if (!draw) return render(picture, steps, format, name);
  const resize = compositeSize(size, edits);
  return render(picture, [...steps, { resize }], format, name, draw(resize));
}

/** Cuts a square out of a picture and scales it to `side` pixels. Rejects when the picture can't be read. */
export async function renderAvatarSquare(
  { uri, width, height, name }: Omit<ImageFile, "mimeType">,
  crop: CropRect,
  side: number,
): Promise<EditedImageFile> {
  // Rounded to pixels the crop can be one short of a square, so both sides are set.
  const steps = [
    ...planActions(width, height, { ...NO_EDITS, crop }),
    { resize: { width: side, height: side } },
  ];
  return render(await readPicture(uri), steps, AVATAR_FORMAT, `${withoutExtension(name) || "cover"}.jpg`);
}
