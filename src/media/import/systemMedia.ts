import { supportsNativeSystemCapability } from "@/platform/build";
import { releaseFile } from "@/platform/files/pageFiles";
import { imagePicker } from "@/platform/files/pickers";
import { cleanFileName } from "./fileChecks";
import type { ImportCandidate, ImportFile } from "./importOutcome";
import { createLocalImportStorage, importWanted } from "./importStore";
import { createMediaImportAdapter, type MediaSource } from "./mediaImport";
import { asFileUri, validateMedia } from "./mediaValidation";
import { chosenMedia, pickedMediaOf } from "./pickedMedia";
import { IMPORT_STORES } from "./receipts";

export { chosenMedia, pickedMediaOf };

/** A picture that has an address and isn't imported yet. */
export interface ImageFile {
  uri: string;
  name: string;
  mimeType: string;
  width: number;
  height: number;
}

export const mediaAvailable = (source: MediaSource): boolean =>
  supportsNativeSystemCapability(source === "photos" ? "photos" : "camera-photo") &&
  supportsNativeSystemCapability("app-files");

const storage = createLocalImportStorage(IMPORT_STORES.media);

export const systemMedia = createMediaImportAdapter({
  available: mediaAvailable,
  cameraPermission: imagePicker.requestCameraPermission,
  async pick(source, multiple) {
    const files = await (source === "camera"
      ? imagePicker.takePhoto()
      : imagePicker.pickFromLibrary({ videos: true, multiple }));
    return files.map((file) => chosenMedia(file, file.name));
  },
  storage,
});

/** Without a recovery. A failure of the store rejects. */
async function importDirectly(file: ImportFile): Promise<ImportCandidate> {
  if (!mediaAvailable("photos") && !mediaAvailable("camera")) throw new Error("unavailable");
  return importWanted(storage, { ...file, uri: asFileUri(file.uri), name: cleanFileName(file.name) });
}

/** Null when the file is no photo or video that the store takes. */
export async function importSharedMedia(
  shared: ImageFile & { size?: number; duration?: number | null },
): Promise<ImportCandidate | null> {
  const { uri, name, size: fileSize, mimeType, width, height, duration } = shared;
  const file = validateMedia({
    uri: asFileUri(uri),
    fileName: name,
    fileSize,
    mimeType,
    width,
    height,
    duration,
  });
  return typeof file === "string" ? null : importDirectly(file);
}

export function importEditedImage({
  uri,
  name,
  mimeType,
  width,
  height,
}: ImageFile): Promise<ImportCandidate> {
  return importDirectly({ uri, name, mimeType, metadata: { type: "image", width, height } });
}

export function importEditedVideo(
  video: Omit<ImageFile, "mimeType"> & { durationMs: number },
): Promise<ImportCandidate> {
  const { uri, name, width, height, durationMs: duration } = video;
  return importDirectly({
    uri,
    name,
    mimeType: "video/mp4",
    metadata: { type: "video", width, height, duration },
  });
}

/**
 * One picture, or null if none was chosen. It rejects one that moves or that this browser can't draw: a computer's
 * chooser offers any file.
 */
async function pickStillPicture(defaultName: string): Promise<ImageFile | null> {
  if (!mediaAvailable("photos")) return null;
  const [file] = await imagePicker.pickFromLibrary({ videos: false, multiple: false });
  if (!file) return null;
  const name = file.name || defaultName;
  const { uri, width, height, mimeType } = await pickedMediaOf(file, name);
  const moves = mimeType === "image/gif" || mimeType?.startsWith("video/");
  if (!moves && width > 0 && height > 0)
    return { uri, name, mimeType: mimeType || "image/jpeg", width, height };
  releaseFile(uri);
  throw new Error(moves ? "this picture moves" : "this browser can't draw the picture");
}

/** Call it inside the tap. */
export async function pickBackgroundPhoto(): Promise<ImportCandidate | null> {
  const picture = await pickStillPicture("background.jpg");
  return picture && importSharedMedia(picture).finally(() => releaseFile(picture.uri));
}

/** Call it inside the tap. The picture isn't imported; its address lasts until `releaseFile`. */
export const pickAvatarSource = (): Promise<ImageFile | null> => pickStillPicture("cover.jpg");
