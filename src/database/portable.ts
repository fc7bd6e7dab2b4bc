// The page's entry point to the portable forms of a notebook. Nothing that it imports may load SQLite.

export * from "./conversationFiles/names";
export * from "./conversationFiles/parse";
export * from "./conversationFiles/render";
export * from "./conversationFiles/toSnapshot";
export { RestoreTargetNotEmptyError, SnapshotInvalidError } from "./errors";
export { LATEST_SCHEMA_VERSION } from "./migrations/latestVersion";
export type { ChangeCounts } from "./snapshot/changeCounts";
export * from "./snapshot/document";
export { parseSnapshot } from "./snapshot/parse";
export * from "./snapshot/redact";
export { numberOf, textOf } from "./snapshot/values";
