import { type ImageFormat, type ImageStep, manipulateImage } from "@/platform/files/manipulateImage";
import { holdFile, readFile } from "@/platform/files/pageFiles";
import type { ImageFile } from "../import/systemMedia";
import { type CropRect, NO_EDITS, planActions } from "./imageEdits";

/** What an edit hands to its owner. Its address lasts until `releaseFile`. */
export type EditedImageFile = ImageFile;

const AVATAR_FORMAT = { type: "image/jpeg", quality: 0.9 } as const;

const withoutExtension = (name: string) => name.replace(/\.[a-z0-9]{1,5}$/i, "");

async function render(
  sourceUri: string,
  steps: readonly ImageStep[],
  format: ImageFormat,
  name: string,
): Promise<EditedImageFile> {
  const source = await readFile(sourceUri);
  if (!source) throw new Error("the picture is missing");
  const { content, width, height } = await manipulateImage(source, steps, format);
  return { uri: holdFile(content, name), width, height, mimeType: format.type, name };
}

/** Cuts a square out of a picture and scales it to `side` pixels. Rejects when the picture can't be read. */
export function renderAvatarSquare(
  { uri, width, height, name }: Omit<ImageFile, "mimeType">,
  crop: CropRect,
  side: number,
): Promise<EditedImageFile> {
  // Rounded to pixels the crop can be one short of a square, so both sides are set.
  const steps = [
    ...planActions(width, height, { ...NO_EDITS, crop }),
    { resize: { width: side, height: side } },
  ];
  return render(uri, steps, AVATAR_FORMAT, `${withoutExtension(name) || "cover"}.jpg`);
}
