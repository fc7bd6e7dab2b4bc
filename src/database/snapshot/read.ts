import { giveWay } from "@/platform/timers";
import type { SqlDriver, SqlRow } from "../driver";
import { SnapshotInvalidError } from "../errors";
import { readLocalUserId } from "../localUser";
import { getSchemaVersion } from "../migrator";
import {
  PORTABLE_TABLES,
  type PortableRow,
  type PortableSnapshot,
  type PortableTable,
  SNAPSHOT_FORMAT,
  SNAPSHOT_FORMAT_VERSION,
} from "./document";

const ROWS_PER_TURN = 2000;

const ROW_ORDER: Record<PortableTable, string> = {
  users: "id",
  conversations: "created_at_ms, id",
  conversation_members: "conversation_id, user_id",
  assets: "created_at_ms, id",
  messages: "created_at_ms, id",
  message_assets: "message_id, position",
  asset_text_marks: "asset_id, mark_type, start_utf16",
  message_text_marks: "message_id, mark_type, start_utf16",
  message_relations: "created_at_ms, id",
  message_merges: "created_at_ms, id",
  message_merge_sources: "merge_id, position",
  message_marks: "marked_at_ms, message_id, kind",
  conversation_events: "created_at_ms, id",
  drafts: "conversation_id",
  focus_drafts: "conversation_id, focus_kind, origin_message_id",
  tags: "created_at_ms, id",
  // The order of insertion is the order in which a conversation shows its tags.
  conversation_tags: "rowid",
  message_mentions: "message_id, start_utf16",
};

function toPortableRow(row: SqlRow): PortableRow {
  for (const column in row) {
    if (row[column] instanceof Uint8Array) throw new SnapshotInvalidError(`binary column ${column}`);
  }
  return row as PortableRow;
}

async function readTable(driver: SqlDriver, table: PortableTable): Promise<PortableRow[]> {
  // Sorted once and then fetched by row id: most of these orders have no index to page along.
  const order = await driver.getFirstAsync<{ ids: string }>(
    `SELECT json_group_array(rowid ORDER BY ${ROW_ORDER[table]}) AS ids FROM ${table}`,
  );
  const rowIds: number[] = JSON.parse(order?.ids ?? "[]");
  const rows: PortableRow[] = [];
  for (let start = 0; start < rowIds.length; start += ROWS_PER_TURN) {
    await giveWay();
    const page = await driver.getAllAsync(
      `SELECT t.* FROM json_each(?) wanted CROSS JOIN ${table} t ON t.rowid = wanted.value ORDER BY wanted.key`,
      [JSON.stringify(rowIds.slice(start, start + ROWS_PER_TURN))],
    );
    rows.push(...page.map(toPortableRow));
  }
  return rows;
}

/** Reads the whole notebook. It lets the event loop turn, so the caller must keep writers out meanwhile. */
export async function readSnapshot(driver: SqlDriver, createdAtMs: number): Promise<PortableSnapshot> {
  const localUserId = await readLocalUserId(driver);
  if (localUserId === null) throw new SnapshotInvalidError("no local user");

  const tables = {} as PortableSnapshot["tables"];
  for (const table of PORTABLE_TABLES) tables[table] = await readTable(driver, table);
  return {
    format: SNAPSHOT_FORMAT,
    formatVersion: SNAPSHOT_FORMAT_VERSION,
    schemaVersion: await getSchemaVersion(driver),
    createdAtMs,
    localUserId,
    tables,
  };
}
