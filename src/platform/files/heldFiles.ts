import { fileUri } from "./addresses";

const HELD_URI = "file:///held";

const held = new Map<string, File>();

/**
 * Gives a picked, pasted, captured or edited file an address that ends in its name. It lasts until it is
 * released or the page ends, and only the page can read it: a worker is handed the file itself.
 */
export function holdFile(content: Blob, name: string): string {
  const uri = fileUri(HELD_URI, crypto.randomUUID(), name);
  const isNamed = content instanceof File && content.name === name;
  held.set(uri, isNamed ? content : new File([content], name, { type: content.type }));
  return uri;
}

/** Any other address is left alone. */
export function releaseFile(uri: string): void {
  held.delete(uri);
}

/** Nothing for an address of another kind, null for a file that was released. */
export function heldFile(uri: string): File | null | undefined {
  return uri.startsWith(`${HELD_URI}/`) ? (held.get(uri) ?? null) : undefined;
}
