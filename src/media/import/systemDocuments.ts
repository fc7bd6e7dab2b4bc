/*
 * Joins the document picker, the document store and the import adapter into one shared
 * `systemDocuments`. Picking only wraps the files; an address is created when an item is held, and
 * lasts until its `release`.
 */
import { supportsNativeSystemCapability } from "@/platform/build";
import { holdFile, releaseFile } from "@/platform/files/pageFiles";
import { documentPicker } from "@/platform/files/pickers";
import { type ChosenDocument, createDocumentImportAdapter } from "./documentImport";
import { createLocalDocumentStorage } from "./importStore";

export const documentsAvailable = (): boolean =>
  supportsNativeSystemCapability("documents") && supportsNativeSystemCapability("app-files");

/** Without the browser's guess of a type, which comes from whatever programs the computer has. */
const chosenDocument = (file: File): ChosenDocument => ({
  name: file.name,
  hold() {
    const uri = holdFile(file, file.name);
    return { uri, name: file.name, size: file.size, release: () => releaseFile(uri) };
  },
});

/**
 * The store remembers the receipts it knows, so a second instance would miss duplicates that this
 * one finds.
 */
export const systemDocuments = createDocumentImportAdapter({
  available: documentsAvailable,
  pick: async () => (await documentPicker.pickDocuments()).map(chosenDocument),
  storage: createLocalDocumentStorage(),
});
