import type { Asset } from "@/repositories/client";

const EXTENSIONS = new Map([
  ["video/mp4", "mp4"],
  ["video/quicktime", "mov"],
  ["video/x-m4v", "m4v"],
  ["video/3gpp", "3gp"],
  ["video/webm", "webm"],
  ["video/x-matroska", "mkv"],
  ["video/mpeg", "mpg"],
  ["image/jpeg", "jpg"],
  ["image/png", "png"],
  ["image/gif", "gif"],
  ["image/heic", "heic"],
  ["image/heif", "heif"],
  ["image/webp", "webp"],
  ["application/pdf", "pdf"],
  ["text/plain", "txt"],
  ["text/markdown", "md"],
  ["application/zip", "zip"],
]);

const DEFAULT_NAMES = { image: "Photo", gif: "GIF", video: "Video", file: "File" };
const NO_NAMES = ["", ".", "..", "payload"];

/** An ending has a letter: "Notes 12.05" is a whole name. */
export const withoutEnding = (name: string): string => name.replace(/\.(?=\d*[a-z])[a-z0-9]{1,8}$/i, "");

export type NamedAsset = Pick<Asset, "displayName" | "mimeType" | "kind">;

/** The name under which a person gets the file. It keeps an extension that it has, or gains its type's. */
export function assetFileName({ displayName, mimeType, kind }: NamedAsset): string {
  // biome-ignore lint/suspicious/noControlCharactersInRegex: they are what is replaced
  const cleaned = displayName.replace(/[\\/\u0000-\u001f]/g, "_").trim();
  const base = NO_NAMES.includes(cleaned) ? DEFAULT_NAMES[kind] : cleaned;
  const extension = EXTENSIONS.get(mimeType.toLowerCase());
  const stem = withoutEnding(base);
  return !extension || (stem !== "" && stem !== base) ? base : `${base}.${extension}`;
}
