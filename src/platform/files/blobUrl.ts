const SHOWN_TYPE =
  /^(image\/(jpeg|png|gif|webp|heic|heif|avif|bmp|tiff)|video\/(mp4|quicktime|x-m4v|webm|3gpp))$/;

/**
 * An object URL that is safe to open: as HTML or SVG in a tab of its own, a blob would run script in our
 * origin. The caller revokes it.
 */
export function createBlobUrl(blob: Blob, mimeType = blob.type): string {
  const type = SHOWN_TYPE.test(mimeType) ? mimeType : "application/octet-stream";
  return URL.createObjectURL(blob.slice(0, blob.size, type));
}
