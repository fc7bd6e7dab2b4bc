import {
  DOCUMENT_MAX_BYTES,
  DOCUMENT_MAX_CHARS,
  type DocumentKind,
  type DocumentReadResult,
} from "../documentModel";
import { decodeText } from "./decodeText";
import { readDocx } from "./docx";
import { readMarkdown, readPlainText } from "./markdown";

/** The one way from a file's bytes to its text and marks. It never throws; run it in a worker. */
export function readDocument(
  kind: DocumentKind,
  bytes: Uint8Array,
  recordedSize = bytes.length,
  maxChars = DOCUMENT_MAX_CHARS,
): DocumentReadResult {
  if (Math.max(recordedSize, bytes.length) > DOCUMENT_MAX_BYTES) return { ok: false, reason: "too_large" };
  try {
    if (kind === "docx") return readDocx(bytes, maxChars);
    const source = decodeText(bytes);
    const read = kind === "markdown" ? readMarkdown : readPlainText;
    return { ok: true, ...read(source, maxChars) };
  } catch {
    return { ok: false, reason: "unreadable" };
  }
}
