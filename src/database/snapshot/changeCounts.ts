import type { SqlDriver } from "../driver";
import { PORTABLE_TABLES, type PortableTable } from "./document";

/** How many rows of a snapshot's tables were ever changed. Equal counts mean an equal snapshot. */
export interface ChangeCounts {
  /** By somebody, as are the drafts. */
  content: number;
  drafts: number;
  /** By the app, which erases what has expired. */
  expired: number;
}

export const isDraftTable = (table: PortableTable): boolean => table === "drafts" || table === "focus_drafts";

const AT_OPENING = "counts_at_opening";

/**
 * Counts by triggers, so that no command can forget it and a count stands or falls with its change. They are
 * temporary, as is the note of the counts until then: the file's schema stays as it is, and opening writes nothing.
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
  const note = `CREATE TEMP TABLE IF NOT EXISTS ${AT_OPENING} AS SELECT key, value FROM main.local_state;`;
  return driver.execAsync([note, ...triggers].join("\n"));
}

async function readCounts(driver: SqlDriver, table: string): Promise<ChangeCounts> {
  const count = (key: string) => `coalesce((SELECT value + 0 FROM ${table} WHERE key = '${key}_changes'), 0)`;
  const sql = `SELECT ${count("content")} AS content, ${count("draft")} AS drafts, ${count("expired")} AS expired`;
  return (await driver.getFirstAsync(sql)) as ChangeCounts;
}

export const readChangeCounts = (driver: SqlDriver) => readCounts(driver, "local_state");
export const readCountsAtOpening = (driver: SqlDriver) => readCounts(driver, AT_OPENING);

/** For what is erased because its time is over, inside the caller's transaction: nobody has written anything then. */
export async function countAsExpired<Result>(
  driver: SqlDriver,
  erase: () => Promise<Result>,
): Promise<Result> {
  const { content, drafts, expired } = await readChangeCounts(driver);
  const result = await erase();
  const now = await readChangeCounts(driver);
  const erased = now.content - content + now.drafts - drafts;
  if (erased > 0)
    await driver.runAsync(
      `INSERT OR REPLACE INTO local_state (key, value)
       VALUES ('content_changes', ?), ('draft_changes', ?), ('expired_changes', ?)`,
      [content, drafts, expired + erased],
    );
  return result;
}
