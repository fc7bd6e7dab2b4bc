const PNG = "image/png";
const TEXT = "text/plain";

export const clipboardImageAvailable = (): boolean =>
  typeof ClipboardItem === "function" && globalThis.navigator?.clipboard !== undefined;

/** Call it inside the press: the picture may arrive later, but the writing must begin now. Never rejects. */
export async function copyPng(picture: Promise<Blob>): Promise<boolean> {
  try {
    await Promise.all([picture, navigator.clipboard.write([new ClipboardItem({ [PNG]: picture })])]);
    return true;
  } catch {
    return false;
  }
}

/** Office programs add a picture of the words they copy; the words win. Beside a copied picture a browser may put its address. */
const isPictureOfWords = (types: readonly string[], text: string): boolean =>
  types.includes("text/html") && text.trim() !== "" && !/^(https?|blob|data):\S+$/.test(text.trim());

/**
 * The clipboard's picture, else its text, from one reading: some browsers ask the person at every reading.
 * Null where pictures can't be read at all. Never rejects.
 */
export async function readImageOrText(): Promise<{ image?: Blob; text: string } | null> {
  if (!clipboardImageAvailable()) return null;
  try {
    const items = await navigator.clipboard.read();
    const part = (type: string) =>
      items
        .find(({ types }) => types.includes(type))
        ?.getType(type)
        .catch(() => undefined);
    const text = (await (await part(TEXT))?.text()) ?? "";
    const types = items.flatMap((item) => item.types);
    const image = isPictureOfWords(types, text) ? undefined : await part(PNG);
    return image ? { image, text: "" } : { text };
  } catch {
    return { text: "" };
  }
}

/** The pictures that a paste brings. */
export function pastedImages({ clipboardData }: ClipboardEvent): Blob[] {
  if (!clipboardData || isPictureOfWords(clipboardData.types, clipboardData.getData(TEXT))) return [];
  return [...clipboardData.files].filter(({ type }) => type.startsWith("image/"));
}
