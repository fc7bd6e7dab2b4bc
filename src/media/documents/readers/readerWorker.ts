import { type RpcPort, serveCalls } from "@/platform/worker/rpc";
import type { DocumentKind } from "../documentModel";
import { readDocument } from "./readDocument";

serveCalls(globalThis as RpcPort, {
  ready: () => true,
  read: async (kind: DocumentKind, file: Blob, recordedSize: number) =>
    readDocument(kind, new Uint8Array(await file.arrayBuffer()), recordedSize),
});
