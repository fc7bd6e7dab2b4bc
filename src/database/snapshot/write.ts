import { isInstant, isStorageKey } from "@/domain";
import type { SqlDriver } from "../driver";
import { RestoreTargetNotEmptyError, SnapshotInvalidError } from "../errors";
import { writeLocalUserId } from "../localUser";
import { PORTABLE_TABLES, type PortableRow, type PortableSnapshot, type PortableTable } from "./document";
import { checkRows } from "./parse";

/** SQLite takes these for the row id of any table. Beyond 2^53 one would drop rows from every later export. */
const ROW_ID_NAMES = ["rowid", "oid"];

function checkColumns(table: PortableTable, row: PortableRow): void {
  for (const [column, value] of Object.entries(row)) {
    if (ROW_ID_NAMES.includes(column)) throw new SnapshotInvalidError(`${table} column name`);
    if (column.endsWith("_at_ms") && value !== null && !isInstant(value)) {
      throw new SnapshotInvalidError(`${table}.${column} value`);
    }
  }
}

/** A snapshot is foreign input. This refuses what the schema would let in and the app could not live with. */
function checkRestorable({ tables, localUserId }: PortableSnapshot): void {
  for (const table of PORTABLE_TABLES) {
    checkRows(table, tables[table]);
    for (const row of tables[table]) checkColumns(table, row);
  }
  if (!tables.users.some((user) => user.id === localUserId)) throw new SnapshotInvalidError("local user");
  if (!tables.assets.every((asset) => isStorageKey(asset.storage_key))) {
    throw new SnapshotInvalidError("storage key");
  }
}

/**
 * A message may be combined again once its first combined message is deleted. The schema accepts those
 * two source rows only in that order, so the sources of ended merges go first.
 */
function mergeSourcesInWriteOrder(tables: PortableSnapshot["tables"]): PortableRow[] {
  const deleted = new Set(tables.messages.filter((row) => row.deleted_at_ms != null).map((row) => row.id));
  const ended = new Set(
    tables.message_merges.filter((row) => deleted.has(row.destination_message_id)).map((row) => row.id),
  );
  const rank = (source: PortableRow) => (ended.has(source.merge_id) ? 0 : 1);
  return tables.message_merge_sources.toSorted((a, b) => rank(a) - rank(b));
}

async function insertRow(driver: SqlDriver, table: PortableTable, row: PortableRow): Promise<void> {
  const columns = Object.keys(row);
  if (columns.length === 0) return;
  await driver.runAsync(
    `INSERT INTO ${table} ("${columns.join('", "')}") VALUES (?${", ?".repeat(columns.length - 1)})`,
    Object.values(row),
  );
}

/** Puts a snapshot into a database without conversations. The caller provides the transaction. */
export async function writeSnapshot(driver: SqlDriver, snapshot: PortableSnapshot): Promise<void> {
  const conversations = await driver.getFirstAsync<{ count: number }>(
    "SELECT COUNT(*) AS count FROM conversations",
  );
  if (conversations?.count !== 0) throw new RestoreTargetNotEmptyError();
  checkRestorable(snapshot);

  await driver.runAsync("DELETE FROM users");
  await writeLocalUserId(driver, snapshot.localUserId);
  const tables = { ...snapshot.tables, message_merge_sources: mergeSourcesInWriteOrder(snapshot.tables) };
  for (const table of PORTABLE_TABLES) {
    for (const row of tables[table]) await insertRow(driver, table, row);
  }
}
