import type { FileDirectory } from "../storage/files";

/** The text of each document by its name; a test fills and clears it directly. */
export const documentTexts = new Map<string, string>();

export const files: { documents: FileDirectory } = {
  documents: {
    exists: (name) => documentTexts.has(name),
    size: (name) => new TextEncoder().encode(documentTexts.get(name) ?? "").length,
    uri: (name) => `file:///documents/${name}`,
    append: async (name, text) => void documentTexts.set(name, (documentTexts.get(name) ?? "") + text),
    replace: async (name, text) => void documentTexts.set(name, text),
  },
};
