/*
 * Decides which photos and videos may be imported, and under which name and type. `validateMedia`
 * answers a clean file description or, as a plain string, the code of the refusal, so callers tell
 * the two apart by `typeof`. The type is settled from the declared one and the address's
 * extension, then checked against `MEDIA_TYPES`. `validMediaFile` puts stored receipts through the
 * same rules, so tightening a rule here also makes existing receipts invalid.
 */
import { afterLastDot, cleanFileName, isCount, isFileUri, isName, settleMimeType } from "./fileChecks";
import type { ImportFile, PickedMedia, ValidationCode } from "./importOutcome";

/**
 * 50 × 1024 × 1024 bytes; a file of exactly this size is still taken.
 */
export const MAX_MEDIA_BYTES = 52_428_800;

/**
 * The order counts: `withMediaEnding` takes the first extension of a type, so "image/jpeg" gives
 * "jpg" and "image/tiff" gives "tif". Being a Map, it finds nothing for an extension such as
 * "constructor".
 */
export const MEDIA_TYPES = new Map([
  ["jpg", "image/jpeg"],
  ["jpeg", "image/jpeg"],
  ["png", "image/png"],
  ["gif", "image/gif"],
  ["webp", "image/webp"],
  ["heic", "image/heic"],
  ["heif", "image/heif"],
  ["avif", "image/avif"],
  ["bmp", "image/bmp"],
  ["tif", "image/tiff"],
  ["tiff", "image/tiff"],
  ["mp4", "video/mp4"],
  ["mov", "video/quicktime"],
  ["m4v", "video/x-m4v"],
  ["webm", "video/webm"],
  ["3gp", "video/3gpp"],
]);
const ACCEPTED = new Set(MEDIA_TYPES.values());

const extensionOf = (uri: string) => afterLastDot(uri.split(/[?#]/)[0] as string);

/** The accepted type of a file with this address and declared type; null when it has none. */
export function mediaMimeType(uri: string, declared?: string | null): string | null {
  const settled = settleMimeType(declared, MEDIA_TYPES.get(extensionOf(uri)));
  // "image/jpg" isn't among the accepted values, so without this step such a file would be
  // refused.
  const mimeType = settled === "image/jpg" ? "image/jpeg" : settled;
  return mimeType && ACCEPTED.has(mimeType) ? mimeType : null;
}

function defaultName(uri: string): string {
  const extension = extensionOf(uri);
  return extension.includes("/") ? "Selected media" : `Selected media.${extension}`;
}

/** Behind a foreign ending stands the type's own: by its name alone, a computer would run "Holiday.bat". */
function withMediaEnding(name: string, mimeType: string): string {
  if (!name.includes(".") || MEDIA_TYPES.has(afterLastDot(name))) return name;
  const ending = [...MEDIA_TYPES.keys()].find((each) => MEDIA_TYPES.get(each) === mimeType);
  return `${name}.${ending}`;
}

export function validateMedia(picked: PickedMedia | null | undefined): ImportFile | ValidationCode {
  if (!picked || !isFileUri(picked.uri)) return "invalid_file";
  const { uri, fileName, fileSize, width, height, duration } = picked;
  if (fileSize !== undefined) {
    if (!isCount(fileSize) || fileSize === 0) return "invalid_file";
    if (fileSize > MAX_MEDIA_BYTES) return "too_large";
  }
  // Width and height are required, but may be 0, which is what an unmeasured file has. A duration
  // may be missing or null.
  const wellFormed =
    isCount(width) &&
    isCount(height) &&
    Number.isFinite(duration ?? 0) &&
    (duration ?? 0) >= 0 &&
    [fileName, picked.mimeType].every((text) => typeof (text ?? "") === "string");
  if (!wellFormed) return "invalid_file";

  const mimeType = mediaMimeType(uri, picked.mimeType);
  const type = mimeType?.startsWith("image/") ? "image" : "video";
  if (!mimeType || (picked.type ?? type) !== type) return "unsupported_type";
  return {
    uri,
    name: cleanFileName(withMediaEnding(fileName || defaultName(uri), mimeType)),
    mimeType,
    ...(fileSize !== undefined && { size: fileSize }),
    metadata: { type, width, height, ...(typeof duration === "number" && { duration }) },
  };
}

export function validMediaFile({ uri, name, mimeType, size, metadata }: ImportFile): boolean {
  // The name is checked here because `validateMedia` would clean a bad one instead of refusing it.
  if ((metadata?.type !== "image" && metadata?.type !== "video") || !isName(name)) return false;
  return typeof validateMedia({ ...metadata, uri, fileName: name, mimeType, fileSize: size }) !== "string";
}

/** An absolute path as a "file://" address; any other address as it is. */
export function asFileUri(address: string): string {
  return address.startsWith("/") ? `file://${address.split("/").map(encodeURIComponent).join("/")}` : address;
}
