/*
 * Decides whether a picked document may be stored, and turns it into what an import store takes. A
 * refusal is returned as a code and not thrown, so the caller tells the two apart by `typeof`.
 */
import { afterLastDot, cleanFileName, isCount, isFileUri, isName, settleMimeType } from "./fileChecks";
import type { ImportFile, ValidationCode } from "./importOutcome";

/** What may be attached. What may be read as a document is another, lower limit. */
export const MAX_DOCUMENT_BYTES = 52_428_800;

const DOCUMENT_TYPES = new Map([
  ["pdf", "application/pdf"],
  ["txt", "text/plain"],
  ["md", "text/markdown"],
  ["csv", "text/csv"],
  ["json", "application/json"],
  ["rtf", "application/rtf"],
  ["doc", "application/msword"],
  ["docx", "application/vnd.openxmlformats-officedocument.wordprocessingml.document"],
  ["xls", "application/vnd.ms-excel"],
  ["xlsx", "application/vnd.openxmlformats-officedocument.spreadsheetml.sheet"],
  ["ppt", "application/vnd.ms-powerpoint"],
  ["pptx", "application/vnd.openxmlformats-officedocument.presentationml.presentation"],
  ["odt", "application/vnd.oasis.opendocument.text"],
  ["ods", "application/vnd.oasis.opendocument.spreadsheet"],
  ["odp", "application/vnd.oasis.opendocument.presentation"],
]);
/**
 * RTF has two MIME types in use; the extension yields application/rtf, but a declared text/rtf
 * passes as well.
 */
const ACCEPTED = new Set([...DOCUMENT_TYPES.values(), "text/rtf"]);

export interface PickedDocument {
  uri: string;
  name: string;
  mimeType?: string;
  size?: number;
}

export function validateDocument(picked: PickedDocument | null | undefined): ImportFile | ValidationCode {
  if (!picked || !isFileUri(picked.uri) || !isName(picked.name)) return "invalid_file";
  const { name, size = 0, mimeType: declared = "" } = picked;
  // A size that isn't given counts as 0 and passes here.
  if (!isCount(size) || typeof declared !== "string") return "invalid_file";
  if (size > MAX_DOCUMENT_BYTES) return "too_large";
  const typeOfExtension = DOCUMENT_TYPES.get(afterLastDot(name));
  // A declared type wins over the extension unless it says nothing: "a.txt" declared as
  // application/octet-stream becomes text/plain.
  const mimeType = settleMimeType(declared, typeOfExtension);
  // The extension must be listed even when the declared type is accepted, so "a.exe" declared as
  // text/plain is refused.
  if (!typeOfExtension || !mimeType || !ACCEPTED.has(mimeType)) return "unsupported_type";
  return { ...picked, name: cleanFileName(name), mimeType };
}
