/*
 * Defines the receipt that lies beside each stored payload, and the rules of the two stores. The
 * import store passes a new receipt through `parseReceipt` before it writes it, and recovery reads
 * it back through the same function, so both ends agree on what is valid. `candidateOf` then turns
 * a valid receipt into what the rest of the import works with.
 */
import { type AssetSource, payloadUri } from "../files/assetPaths";
import { MAX_DOCUMENT_BYTES, validateDocument } from "./documentValidation";
import { isCount } from "./fileChecks";
import type { ImportCandidate, ImportFile, MediaMetadata } from "./importOutcome";
import { MAX_MEDIA_BYTES, validMediaFile } from "./mediaValidation";

/**
 * Counted in UTF-8 bytes, so a name in a non-Latin script uses it up sooner.
 */
export const MAX_RECEIPT_BYTES = 4096;

/** The content of "receipt.json". */
export interface ImportReceipt {
  version: 1;
  kind: ImportCandidate["kind"];
  id: string;
  displayName: string;
  mimeType: string;
  size: number;
  /**
   * Milliseconds, from `Date.now()`.
   */
  importedAt: number;
  /** The payload's MD5. */
  fingerprint: string;
  metadata?: MediaMetadata;
}

export interface ImportStoreConfiguration {
  folder: AssetSource;
  kind: ImportReceipt["kind"];
  maxBytes: number;
  validate(file: ImportFile): boolean;
}

export const IMPORT_STORES: Record<AssetSource, ImportStoreConfiguration> = {
  media: { folder: "media", kind: "local-media-import", maxBytes: MAX_MEDIA_BYTES, validate: validMediaFile },
  documents: {
    folder: "documents",
    kind: "local-document-import",
    maxBytes: MAX_DOCUMENT_BYTES,
    validate: (file) => typeof validateDocument(file) !== "string",
  },
};

/** The receipt, if the text is a valid one for that asset directory. Its payload must have its `size`. */
export function parseReceipt(source: AssetSource, id: string, text: string): ImportReceipt | null {
  if (new TextEncoder().encode(text).length > MAX_RECEIPT_BYTES) return null;
  try {
    // The cast proves nothing; the checks below do. A text of "null" makes the destructuring
    // throw, which also ends as null.
    const receipt = JSON.parse(text) as ImportReceipt;
    const { displayName: name, mimeType, size, fingerprint, metadata } = receipt;
    const valid =
      receipt.version === 1 &&
      receipt.kind === IMPORT_STORES[source].kind &&
      receipt.id === id &&
      [name, mimeType, fingerprint].every((field) => typeof field === "string") &&
      isCount(size) &&
      Number.isSafeInteger(receipt.importedAt) &&
      /^[0-9a-f]{32}$/.test(fingerprint) &&
      IMPORT_STORES[source].validate({ uri: payloadUri(source, id), name, mimeType, size, metadata });
    return valid ? receipt : null;
  } catch {
    return null;
  }
}

export function candidateOf(source: AssetSource, receipt: ImportReceipt): ImportCandidate {
  const { kind, id, displayName, mimeType, size, importedAt, metadata } = receipt;
  // Worked out anew from folder and id, as the receipt holds no address.
  const localUri = payloadUri(source, id);
  return { kind, id, displayName, mimeType, size, importedAt, ...(metadata && { metadata }), localUri };
}
