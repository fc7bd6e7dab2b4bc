/*
 * Serves the document readers to callers on the other side of a worker port, turning each file
 * into bytes before readDocument gets it.
 */
import { type RpcPort, serveCalls } from "@/platform/worker/rpc";
import type { DocumentKind, DocumentText } from "../documentModel";
import { documentToMarkdown } from "../documentToMarkdown";
import { readDocument } from "./readDocument";

serveCalls(globalThis as RpcPort, {
  ready: () => true,
  read: async (kind: DocumentKind, file: Blob, recordedSize: number) =>
    readDocument(kind, new Uint8Array(await file.arrayBuffer()), recordedSize),
  /** The whole text with its own marks and these; null when it can't be read. */
  export: async (kind: DocumentKind, file: Blob, recordedSize: number, marks: DocumentText["marks"]) => {
    // Infinity lifts the limit of characters, so the export isn't clipped; the limit of bytes
    // still applies.
    const read = readDocument(kind, new Uint8Array(await file.arrayBuffer()), recordedSize, Infinity);
    return read.ok ? documentToMarkdown(kind, { text: read.text, marks: [...read.marks, ...marks] }) : null;
  },
});
