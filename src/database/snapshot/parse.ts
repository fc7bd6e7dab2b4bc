import { SnapshotInvalidError, SnapshotTooNewError } from "../errors";
import { LATEST_SCHEMA_VERSION } from "../migrations/latestVersion";
import { PORTABLE_TABLES, type PortableSnapshot, SNAPSHOT_FORMAT, SNAPSHOT_FORMAT_VERSION } from "./document";

const COLUMN_NAME = /^[a-z][a-z0-9_]*$/;

function check(holds: boolean, reason: string): asserts holds {
  if (!holds) throw new SnapshotInvalidError(reason);
}

function isObject(value: unknown): value is Record<string, unknown> {
  return typeof value === "object" && value !== null;
}

function parseJson(text: string): unknown {
  try {
    return JSON.parse(text);
  } catch {
    throw new SnapshotInvalidError("not JSON");
  }
}

/** Fails unless these are rows of plain values whose column names are safe to put into a statement. */
export function checkRows(table: string, rows: unknown): void {
  check(Array.isArray(rows), `${table} rows`);
  for (const row of rows) {
    check(isObject(row) && !Array.isArray(row), `${table} row`);
    for (const [column, value] of Object.entries(row)) {
      check(COLUMN_NAME.test(column), `${table} column name`);
      check(
        value === null || typeof value === "string" || typeof value === "number",
        `${table}.${column} value`,
      );
    }
  }
}

/** The document in a text, with every table present. Fails with the two snapshot errors and no other. */
export function parseSnapshot(text: string): PortableSnapshot {
  const snapshot = parseJson(text);
  check(isObject(snapshot), "not an object");
  const { format, formatVersion, schemaVersion, localUserId, createdAtMs } = snapshot;

  check(format === SNAPSHOT_FORMAT, "wrong format");
  if (typeof formatVersion !== "number" || formatVersion > SNAPSHOT_FORMAT_VERSION) {
    // Converting an object could throw: a foreign one may bring a `toString` that is no function.
    const found = isObject(formatVersion) ? Number.NaN : Number(formatVersion);
    throw new SnapshotTooNewError(found, SNAPSHOT_FORMAT_VERSION);
  }
  check(
    typeof schemaVersion === "number" && Number.isInteger(schemaVersion) && schemaVersion >= 1,
    "schema version",
  );
  if (schemaVersion > LATEST_SCHEMA_VERSION)
    throw new SnapshotTooNewError(schemaVersion, LATEST_SCHEMA_VERSION);
  check(typeof localUserId === "string" && localUserId !== "", "local user");
  check(typeof createdAtMs === "number", "created at");
  check(isObject(snapshot.tables), "tables");

  const tables = Array.isArray(snapshot.tables) ? {} : snapshot.tables;
  for (const table of PORTABLE_TABLES) {
    if (tables[table] === undefined) tables[table] = [];
    checkRows(table, tables[table]);
  }
  return { ...snapshot, tables } as unknown as PortableSnapshot;
}
