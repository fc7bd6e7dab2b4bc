// The page's door to the portable forms of a notebook. Nothing behind it may load SQLite.
export { RestoreTargetNotEmptyError, SnapshotInvalidError, SnapshotTooNewError } from "./errors";
export { LATEST_SCHEMA_VERSION } from "./migrations/latestVersion";
export * from "./snapshot/document";
export { parseSnapshot } from "./snapshot/parse";
