import { giveWay } from "@/platform/timers";
import type { SqlDriver, SqlRow } from "../driver";
import { SnapshotInvalidError } from "../errors";
import { readLocalUserId } from "../localUser";
import { getSchemaVersion } from "../migrator";
import { isDraftTable } from "./changeCounts";
import {
  PORTABLE_TABLES,
  type PortableRow,
  type PortableSnapshot,
  type PortableTable,
  SNAPSHOT_FORMAT,
  SNAPSHOT_FORMAT_VERSION,
} from "./document";
import { byColumns } from "./values";

/** Few enough that a command which arrives meanwhile is not felt to wait. */
const ROWS_PER_TURN = 250;

const ROW_ORDER: Record<PortableTable, string[]> = {
  users: ["id"],
  conversations: ["created_at_ms", "id"],
  conversation_members: ["conversation_id", "user_id"],
  assets: ["created_at_ms", "id"],
  messages: ["created_at_ms", "id"],
  message_assets: ["message_id", "position"],
  asset_text_marks: ["asset_id", "mark_type", "start_utf16"],
  message_text_marks: ["message_id", "mark_type", "start_utf16"],
  message_relations: ["created_at_ms", "id"],
  message_merges: ["created_at_ms", "id"],
  message_merge_sources: ["merge_id", "position"],
  message_marks: ["marked_at_ms", "message_id", "kind"],
  conversation_events: ["created_at_ms", "id"],
  drafts: ["conversation_id"],
  focus_drafts: ["conversation_id", "focus_kind", "origin_message_id"],
  tags: ["created_at_ms", "id"],
  // The order of insertion is the order in which a conversation shows its tags.
  conversation_tags: [],
  message_mentions: ["message_id", "start_utf16"],
};

function toPortableRow(row: SqlRow): PortableRow {
  for (const column in row) {
    if (row[column] instanceof Uint8Array) throw new SnapshotInvalidError(`binary column ${column}`);
  }
  return row as PortableRow;
}

/** Runs one short read. */
type Turn = <Result>(read: () => Promise<Result>) => Promise<Result>;

async function readTable(driver: SqlDriver, table: PortableTable, turn: Turn): Promise<PortableRow[]> {
  // Drafts may change between two turns, so each of their small tables is read in one.
  const limit = isDraftTable(table) ? -1 : ROWS_PER_TURN;
  const rows: PortableRow[] = [];
  for (let after = 0; ; ) {
    const page = await turn(() =>
      driver.getAllAsync(`SELECT *, rowid AS row_id FROM ${table} WHERE rowid > ? ORDER BY rowid LIMIT ?`, [
        after,
        limit,
      ]),
    );
    for (const { row_id, ...row } of page) {
      // Where a part of a page is destroyed, SQLite notices nothing and may give the same rows without end.
      if ((row_id as number) <= after) throw new Error(`SQLITE_CORRUPT: rows of ${table} are out of order`);
      after = row_id as number;
      rows.push(toPortableRow(row));
    }
    // Sorted here: most of these orders have no index, and SQLite would serve nothing else while it sorts.
    if (page.length !== limit) return rows.sort(byColumns(...ROW_ORDER[table]));
    await giveWay();
  }
}

/**
 * Reads the whole notebook. It lets the event loop turn, so the caller must keep writers out meanwhile, or
 * notice them in `turn`.
 */
export async function readSnapshot(
  driver: SqlDriver,
  createdAtMs: number,
  turn: Turn = (read) => read(),
): Promise<PortableSnapshot> {
  const localUserId = await turn(() => readLocalUserId(driver));
  if (localUserId === null) throw new SnapshotInvalidError("no local user");

  const tables = {} as PortableSnapshot["tables"];
  for (const table of PORTABLE_TABLES) tables[table] = await readTable(driver, table, turn);
  return {
    format: SNAPSHOT_FORMAT,
    formatVersion: SNAPSHOT_FORMAT_VERSION,
    schemaVersion: await getSchemaVersion(driver),
    createdAtMs,
    localUserId,
    tables,
  };
}

/** The snapshot as a JSON file, written a few rows at a time. */
export async function toSnapshotFile({ tables, ...head }: PortableSnapshot): Promise<Blob> {
  const parts: BlobPart[] = [`${JSON.stringify(head).slice(0, -1)},"tables":{`];
  for (const [place, table] of PORTABLE_TABLES.entries()) {
    parts.push(`${place > 0 ? "," : ""}"${table}":[`);
    for (let start = 0; start < tables[table].length; start += 4 * ROWS_PER_TURN) {
      const rows = JSON.stringify(tables[table].slice(start, start + 4 * ROWS_PER_TURN)).slice(1, -1);
      parts.push(new Blob([start > 0 ? "," : "", rows]));
      await giveWay();
    }
    parts.push("]");
  }
  return new Blob([...parts, "}}"], { type: "application/json" });
}
