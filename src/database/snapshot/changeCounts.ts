import type { SqlDriver } from "../driver";
import { PORTABLE_TABLES, type PortableTable } from "./document";

/** How many rows of a snapshot's tables were ever written. Equal counts mean an equal snapshot. */
export interface ChangeCounts {
  content: number;
  drafts: number;
}

export const isDraftTable = (table: PortableTable): boolean => table === "drafts" || table === "focus_drafts";

/**
 * Counts by triggers, so that no command can forget it and a count stands or falls with its change. They are
 * temporary: the file's schema stays as it is, and opening writes nothing.
 */
export function startCountingChanges(driver: SqlDriver): Promise<void> {
  const triggers = PORTABLE_TABLES.flatMap((table) =>
    ["INSERT", "UPDATE", "DELETE"].map(
      (
        change,
      ) => `CREATE TEMP TRIGGER IF NOT EXISTS count_${change}_${table} AFTER ${change} ON main.${table} BEGIN
        INSERT INTO local_state (key, value) VALUES ('${isDraftTable(table) ? "draft" : "content"}_changes', 1)
        ON CONFLICT (key) DO UPDATE SET value = value + 1;
      END;`,
    ),
  );
  return driver.execAsync(triggers.join("\n"));
}

export async function readChangeCounts(driver: SqlDriver): Promise<ChangeCounts> {
  const count = (key: string) => `coalesce((SELECT value + 0 FROM local_state WHERE key = '${key}'), 0)`;
  const sql = `SELECT ${count("content_changes")} AS content, ${count("draft_changes")} AS drafts`;
  return (await driver.getFirstAsync(sql)) as ChangeCounts;
}
