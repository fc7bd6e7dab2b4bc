/*
 * Brings a database file up to the newest schema. The table schema_migrations records what was
 * applied, and its highest version decides where a run starts. Each migration shares a transaction
 * with its record, so after a failure the earlier ones stay and a later run resumes behind them.
 * The list must ascend without gaps.
 */
import type { Clock } from "./clock";
import type { SqlDriver } from "./driver";
import { MigrationError, SchemaTooNewError } from "./errors";
import { migrations } from "./migrations/list";
import type { Migration } from "./migrations/migration";
import type { TransactionScope } from "./transactor";

/** The highest applied version; 0 for a new file. */
export async function getSchemaVersion(driver: SqlDriver): Promise<number> {
  await driver.execAsync(
    "CREATE TABLE IF NOT EXISTS schema_migrations (version INTEGER PRIMARY KEY NOT NULL, applied_at_ms INTEGER NOT NULL)",
  );
  const row = await driver.getFirstAsync<{ version: number | null }>(
    "SELECT MAX(version) AS version FROM schema_migrations",
  );
  // MAX over an empty table still gives a row, with NULL in it.
  return row?.version ?? 0;
}

/** Applies what the file hasn't seen, each migration whole or not at all; leaves a newer file untouched. */
export async function migrateDatabase(
  driver: SqlDriver,
  transactor: TransactionScope,
  clock: Clock,
  list: readonly Migration[] = migrations,
): Promise<{ from: number; to: number }> {
  const from = await getSchemaVersion(driver);
  const latestKnown = list.at(-1)?.version ?? 0;
  if (from > latestKnown) throw new SchemaTooNewError(from, latestKnown);

  let current = from;
  for (const { version, sql, backfill } of list) {
    if (version <= current) continue;
    // From version 4, the entries up to 4 are skipped and 5 is run; a 6 in its place stops here.
    if (version !== current + 1)
      throw new MigrationError(version, new Error(`expected version ${current + 1}`));
    try {
      // The driver handed to the body hides the outer one of the same name, so all three steps
      // belong to the transaction.
      await transactor.run(async ({ driver }) => {
        await driver.execAsync(sql);
        await backfill?.(driver);
        await driver.runAsync("INSERT INTO schema_migrations (version, applied_at_ms) VALUES (?, ?)", [
          version,
          clock.now(),
        ]);
      });
    } catch (cause) {
      throw new MigrationError(version, cause);
    }
    current = version;
  }
  return { from, to: current };
}
