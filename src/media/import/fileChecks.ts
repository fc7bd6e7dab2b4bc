import { withoutEnding } from "../files/assetNames";

const MAX_NAME_LENGTH = 255;

export const isCount = (value: unknown): value is number => Number.isSafeInteger(value) && Number(value) >= 0;

export const isFileUri = (uri: unknown): uri is string =>
  typeof uri === "string" && uri.startsWith("file://");

export const isName = (name: unknown): boolean => typeof name === "string" && name.trim() !== "";

/** In lower case; the whole text when it has no dot. */
export const afterLastDot = (text: string): string => text.slice(text.lastIndexOf(".") + 1).toLowerCase();

/** The given type without its parameters; `fallback` when it says nothing. */
export function settleMimeType(given: string | null | undefined, fallback: string | undefined) {
  const type = given?.toLowerCase().split(";")[0]?.trim();
  return !type || type === "application/octet-stream" ? fallback : type;
}

/** Without control characters, and short enough: the stem is cut, never the extension or a surrogate pair. */
export function cleanFileName(name: string): string {
  // biome-ignore lint/suspicious/noControlCharactersInRegex: they are what is removed
  const cleaned = name.replace(/[\u0000-\u001f\u007f]/g, "");
  if (cleaned.length <= MAX_NAME_LENGTH) return cleaned;
  const ending = cleaned.slice(withoutEnding(cleaned).length);
  return cleaned.slice(0, MAX_NAME_LENGTH - ending.length).replace(/[\ud800-\udbff]$/, "") + ending;
}
