/*
 * Keeps the local user's id in `local_state` under `local_user_id`. `ensureLocalUser` reads it
 * first and creates a user only when that gives null, so later opens write nothing.
 */
import type { Clock } from "./clock";
import type { SqlDriver } from "./driver";
import type { IdGenerator } from "./ids";
import type { TransactionScope } from "./transactor";

export async function readLocalUserId(driver: SqlDriver): Promise<string | null> {
  const row = await driver.getFirstAsync<{ value: string }>(
    "SELECT value FROM local_state WHERE key = 'local_user_id'",
  );
  return row?.value ?? null;
}

export async function writeLocalUserId(driver: SqlDriver, id: string): Promise<void> {
  await driver.runAsync("INSERT OR REPLACE INTO local_state (key, value) VALUES ('local_user_id', ?)", [id]);
}

/** The id of the device's one user, who is created on the first open and never again. */
export async function ensureLocalUser(
  driver: SqlDriver,
  transactor: TransactionScope,
  ids: IdGenerator,
  clock: Clock,
): Promise<string> {
  const stored = await readLocalUserId(driver);
  if (stored !== null) return stored;

  const id = ids.create();
  const now = clock.now();
  // Both rows are written in one transaction: a user stored without the id would be followed by a
  // second one on the next open. The inner `driver` hides the parameter, so these writes go
  // through the transaction's own.
  await transactor.run(async ({ driver }) => {
    await driver.runAsync(
      "INSERT INTO users (id, display_name, created_at_ms, updated_at_ms) VALUES (?, NULL, ?, ?)",
      [id, now, now],
    );
    await writeLocalUserId(driver, id);
  });
  return id;
}
