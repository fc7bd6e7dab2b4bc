/**
 * Describes failures of opening, migrating or restoring a database as classes that a caller can
 * tell apart by `instanceof` or `name`. The values quoted in a message also stay readable as
 * fields, so no caller has to parse its text. None of the classes checks anything: the code that
 * throws has already compared the versions or judged the snapshot.
 */
export type DatabaseOpenErrorKind = "open" | "migration" | "newer_schema" | "bootstrap";

export class DatabaseOpenError extends Error {
  override readonly name = "DatabaseOpenError";
  /** Only a newer app can open a newer file; every other failure may pass. */
  readonly retryable: boolean;

  /**
   * `cause` is `unknown` because anything can be thrown. Both versions stay null unless the caller
   * passes them.
   */
  constructor(
    readonly kind: DatabaseOpenErrorKind,
    override readonly cause: unknown,
    /** The version that the file is at, as far as known. */
    readonly schemaVersion: number | null = null,
    readonly appSchemaVersion: number | null = null,
  ) {
    super(`database open failed: ${kind}`);
    // Follows from the kind alone: `migration` gives true, `newer_schema` false, whatever the
    // versions say.
    this.retryable = kind !== "newer_schema";
  }
}

export class MigrationError extends Error {
  override readonly name = "MigrationError";

  constructor(
    readonly version: number,
    override readonly cause: unknown,
  ) {
    super(`migration ${version} failed`);
  }
}

export class SchemaTooNewError extends Error {
  override readonly name = "SchemaTooNewError";

  constructor(
    readonly version: number,
    readonly latestKnown: number,
  ) {
    super(`schema version ${version} is newer than ${latestKnown}`);
  }
}

export class SnapshotInvalidError extends Error {
  override readonly name = "SnapshotInvalidError";

  constructor(readonly reason: string) {
    super(`invalid snapshot: ${reason}`);
  }
}

export class SnapshotTooNewError extends Error {
  override readonly name = "SnapshotTooNewError";

  constructor(
    readonly found: number,
    readonly supported: number,
  ) {
    super(`snapshot written by a newer version (${found} > ${supported})`);
  }
}

export class RestoreTargetNotEmptyError extends Error {
  override readonly name = "RestoreTargetNotEmptyError";

  constructor() {
    super("restore needs an empty database");
  }
}
