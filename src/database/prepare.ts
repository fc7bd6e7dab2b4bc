/*
 * Takes an open connection to a usable database in a fixed order: settings, migrations, search
 * index, local user, draft documents and, unless the caller does it, change counting. A failing
 * step becomes a DatabaseOpenError whose kind tells the stage, and one inner function reports it,
 * closes the driver and throws. Two timers measure the migration stage and the whole opening; they
 * are stopped only on success.
 */
import type { Diagnostics } from "@/domain";
import type { Clock } from "./clock";
import type { SqlDriver } from "./driver";
import { DatabaseOpenError, type DatabaseOpenErrorKind, MigrationError, SchemaTooNewError } from "./errors";
import type { IdGenerator } from "./ids";
import { ensureLocalUser } from "./localUser";
import { LATEST_SCHEMA_VERSION } from "./migrations/latestVersion";
import { migrateDatabase } from "./migrator";
import { ensureFocusDraftDocuments } from "./search/documents";
import { ensureUnspacedIndex } from "./search/unspacedIndex";
import { startCountingChanges } from "./snapshot/changeCounts";
import type { Transactor } from "./transactor";

interface Services {
  ids: IdGenerator;
  clock: Clock;
  diagnostics: Diagnostics;
  /** The caller runs `startCountingChanges` itself, before anything is written. */
  countsLater?: boolean;
}

/**
 * 'open' and 'bootstrap' share an event, so its name alone doesn't tell them apart.
 */
const FAILURE_EVENTS: Record<DatabaseOpenErrorKind, string> = {
  open: "database_open_failed",
  migration: "database_migration_failed",
  newer_schema: "database_newer_than_app",
  bootstrap: "database_open_failed",
};

export async function configureDatabase(driver: SqlDriver): Promise<void> {
  // SQLite keeps this setting per connection and ignores a change inside a transaction, so it is
  // made on each opening, before the first migration.
  await driver.execAsync("PRAGMA foreign_keys = ON");
  // Where WAL is impossible the engine stays in another mode, which is as safe.
  await driver.execAsync("PRAGMA journal_mode = WAL");
  // Waits up to five seconds for a lock held by another connection before it gives up.
  await driver.execAsync("PRAGMA busy_timeout = 5000");
}

function toMigrationFailure(cause: unknown): DatabaseOpenError {
  if (cause instanceof SchemaTooNewError) {
    return new DatabaseOpenError("newer_schema", cause, cause.version, cause.latestKnown);
  }
  if (cause instanceof MigrationError) {
    // A failed migration leaves the file at the version before: when 12 fails, 11 is given.
    return new DatabaseOpenError("migration", cause, cause.version - 1, LATEST_SCHEMA_VERSION);
  }
  // Reached, for example, when the version itself can't be read, hence null for it.
  return new DatabaseOpenError("open", cause, null, LATEST_SCHEMA_VERSION);
}

/**
 * Makes an open connection ready for use: settings, schema, local user, change counts. Fails only with
 * `DatabaseOpenError`, after it has reported the cause and closed the driver.
 */
export async function prepareDatabase(
  transactor: Transactor,
  { ids, clock, diagnostics, countsLater }: Services,
): Promise<{ schemaVersion: number; localUserId: string }> {
  const { driver } = transactor;

  // It never returns normally, so a step that ends in `.catch` with it keeps the type of its
  // success value.
  async function fail(error: DatabaseOpenError): Promise<never> {
    const { kind, cause, schemaVersion } = error;
    // Compared with null because 0 is a real version: that of a new file whose first migration
    // failed.
    diagnostics.report(FAILURE_EVENTS[kind], cause, schemaVersion === null ? undefined : { schemaVersion });
    // A failure to close is dropped, or it would take the place of the error that is being
    // reported.
    await driver.closeAsync().catch(() => {});
    throw error;
  }

  const stopOpenTimer = diagnostics.startTimer("database_open_ms");
  await configureDatabase(driver).catch((cause) => fail(new DatabaseOpenError("open", cause)));

  const stopMigrateTimer = diagnostics.startTimer("database_migrate_ms");
  const { from, to: schemaVersion } = await migrateDatabase(driver, transactor, clock).catch((cause) =>
    fail(toMigrationFailure(cause)),
  );
  await ensureUnspacedIndex(driver, transactor, diagnostics).catch((cause) =>
    fail(new DatabaseOpenError("bootstrap", cause, schemaVersion, LATEST_SCHEMA_VERSION)),
  );
  // This time includes the search index above, even when no migration was applied.
  stopMigrateTimer({ migrationsApplied: schemaVersion - from });

  const failBootstrap = (cause: unknown) =>
    fail(new DatabaseOpenError("bootstrap", cause, schemaVersion, LATEST_SCHEMA_VERSION));
  const localUserId = await ensureLocalUser(driver, transactor, ids, clock).catch(failBootstrap);
  await ensureFocusDraftDocuments(driver, transactor, diagnostics).catch(failBootstrap);
  if (!countsLater) await startCountingChanges(driver).catch(failBootstrap);
  stopOpenTimer({ schemaVersion });
  return { schemaVersion, localUserId };
}
