import { DOCUMENT_MAX_BYTES, type DocumentKind, type DocumentReadResult } from "../documentModel";
import { decodeText } from "./decodeText";
import { readDocx } from "./docx";
import { readMarkdown, readPlainText } from "./markdown";

/** The one way from a file's bytes to its text and marks. It never throws; run it in a worker. */
export function readDocument(
  kind: DocumentKind,
  bytes: Uint8Array,
  recordedSize = bytes.length,
): DocumentReadResult {
  if (Math.max(recordedSize, bytes.length) > DOCUMENT_MAX_BYTES) return { ok: false, reason: "too_large" };
  try {
    if (kind === "docx") return readDocx(bytes);
    const source = decodeText(bytes);
    return { ok: true, ...(kind === "markdown" ? readMarkdown(source) : readPlainText(source)) };
  } catch {
    return { ok: false, reason: "unreadable" };
  }
}
