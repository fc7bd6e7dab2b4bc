import { listen } from "@/lib/listen";
import { startDeadline } from "@/platform/deadline";
import { readFile } from "@/platform/files/pageFiles";
import { lazyWorker } from "@/platform/worker/lazyWorker";
import type { Asset } from "@/repositories/client";
import { checkedAssetUri } from "../files/assetFiles";
import {
  DOCUMENT_MAX_BYTES,
  type DocumentFailure,
  type DocumentKind,
  type DocumentReadResult,
  type DocumentText,
} from "./documentModel";
import { decodeText } from "./readers/decodeText";

/** How much of a file without a reader is shown, in UTF-16 units. */
const RAW_TEXT_MAX_CHARS = 40_000;
/** A unit takes at most three bytes. A few more show whether the text goes on. */
const RAW_TEXT_READ_BYTES = 3 * RAW_TEXT_MAX_CHARS + 8;

/** Null when it is gone or can't be read. */
export async function readAssetFile(asset: Asset): Promise<File | null> {
  const uri = await checkedAssetUri(asset);
  return uri ? readFile(uri) : null;
}

/** Asks a worker of its own, which ends with the answer, the deadline or `signal`. Never rejects. */
async function askReader<Answer>(
  question: "read" | "export",
  asset: Asset,
  kind: DocumentKind,
  { signal, marks = [] }: { signal?: AbortSignal; marks?: DocumentText["marks"] },
): Promise<Answer | { ok: false; reason: DocumentFailure }> {
  const file = await readAssetFile(asset);
  if (!file || signal?.aborted) return { ok: false, reason: "unreadable" };
  if (file.size > DOCUMENT_MAX_BYTES) return { ok: false, reason: "too_large" };
  const worker = lazyWorker(
    () => new Worker(new URL("./readers/readerWorker.ts", import.meta.url), { type: "module" }),
  );
  const stopListening = signal && listen(signal, "abort", worker.stop);
  try {
    // A slow download of the worker's code isn't the file's fault.
    await worker.call(["ready"]);
    const reading = worker.call<Answer>([question], [kind, file, asset.sizeBytes, marks]);
    return await reading.finally(startDeadline(worker.stop));
  } catch {
    return { ok: false, reason: "unreadable" };
  } finally {
    stopListening?.();
    worker.stop();
  }
}

/** Reads as much of the document as is shown. Never rejects. */
export const loadDocument = (
  asset: Asset,
  kind: DocumentKind,
  signal: AbortSignal,
): Promise<DocumentReadResult> => askReader<DocumentReadResult>("read", asset, kind, { signal });

/** The whole document as Markdown, with its own marks and these; null when it can't be read. Never rejects. */
export async function loadAsMarkdown(
  asset: Asset,
  kind: DocumentKind,
  marks: DocumentText["marks"],
): Promise<string | null> {
  const answer = await askReader<string | null>("export", asset, kind, { marks });
  return typeof answer === "string" ? answer : null;
}

/** The beginning of a text file; null when the file is gone, unreadable or empty. */
export async function loadRawText(asset: Asset): Promise<{ text: string; clipped: boolean } | null> {
  const file = await readAssetFile(asset);
  const beginning = await file
    ?.slice(0, RAW_TEXT_READ_BYTES)
    .arrayBuffer()
    .catch(() => null);
  const text = beginning && decodeText(new Uint8Array(beginning));
  return text ? { text: text.slice(0, RAW_TEXT_MAX_CHARS), clipped: text.length > RAW_TEXT_MAX_CHARS } : null;
}
