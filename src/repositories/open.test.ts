/*
 * Opens databases on in-memory drivers and checks what `openOrvellineDatabase` returns, reports
 * and leaves behind, on success and on failure. `openRecorded` starts an open with diagnostics
 * that append to `records` in call order, so a test can compare the reports as well as the result.
 * Tests that need data to outlive one open pass a name to `openMemoryDriver`, and the next driver
 * of that name finds the same data. The last two tests turn to the opened object: its events and
 * its transactions.
 */
import { expect, test } from "vitest";
import { getSchemaVersion, LATEST_SCHEMA_VERSION, type SqlDriver } from "@/database";
import { openMemoryDriver } from "@/database/memory";
import { type Diagnostics, noopDiagnostics } from "@/domain";
import { createCountingIds, openTestDatabase } from "@/testing/database";
import { openSchema } from "@/testing/rawRows";
import { openOrvellineDatabase } from "./open";

const TOO_NEW = LATEST_SCHEMA_VERSION + 1;

/**
 * `opening` is handed back unawaited, so a caller can expect its rejection and still hold
 * `records`.
 */
function openRecorded(driver: SqlDriver, ids = createCountingIds()) {
  const records: unknown[][] = [];
  const diagnostics: Diagnostics = {
    ...noopDiagnostics,
    // The error is dropped, and a timer is recorded when it stops, without its duration: what is
    // left can be compared exactly.
    report: (code, _error, facts) => void records.push([code, facts]),
    startTimer: (metric) => (facts) => records.push([metric, facts]),
  };
  return { records, opening: openOrvellineDatabase(driver, { ids, diagnostics }) };
}

test("the first open makes the schema and the user; the second finds them", async () => {
  // Both rounds share one counter. A second user would get a later id, so `id-000001` in round two
  // must have been read from the database.
  const ids = createCountingIds();
  for (const migrationsApplied of [LATEST_SCHEMA_VERSION, 0]) {
    const driver = await openMemoryDriver("reopened.db");
    const { records, opening } = openRecorded(driver, ids);
    const db = await opening;
    expect(db).toMatchObject({ localUserId: "id-000001", schemaVersion: LATEST_SCHEMA_VERSION });
    expect(await driver.getAllAsync("SELECT id FROM users")).toEqual([{ id: db.localUserId }]);
    expect(records).toEqual([
      ["database_migrate_ms", { migrationsApplied }],
      ["database_open_ms", { schemaVersion: LATEST_SCHEMA_VERSION }],
    ]);
    await db.close();
  }
});

// Each row is the kind, the schema version reported, the diagnostic code and the SQL that does the
// damage. Without the `version` column no version can be read, hence null; without `local_state`
// the version is still known.
test.each([
  [
    "newer_schema",
    TOO_NEW,
    "database_newer_than_app",
    `INSERT INTO schema_migrations VALUES (${TOO_NEW}, 1)`,
  ],
  ["open", null, "database_open_failed", "ALTER TABLE schema_migrations RENAME version TO lost"],
  ["bootstrap", LATEST_SCHEMA_VERSION, "database_open_failed", "DROP TABLE local_state"],
])("a failure of kind %s is reported and closes the file", async (kind, schemaVersion, event, damage) => {
  const { driver } = await openSchema();
  await driver.execAsync(damage);
  const { records, opening } = openRecorded(driver);
  await expect(opening).rejects.toMatchObject({
    name: "DatabaseOpenError",
    message: `database open failed: ${kind}`,
    kind,
    schemaVersion,
    appSchemaVersion: LATEST_SCHEMA_VERSION,
    retryable: kind !== "newer_schema",
  });
  // An unknown version is reported as no facts at all, not as a null inside them.
  expect(records.at(-1)).toEqual([event, schemaVersion === null ? undefined : { schemaVersion }]);
  // The failed open has to close the driver itself, because its caller never gets an object to
  // close.
  await expect(driver.getFirstAsync("SELECT 1")).rejects.toThrow("closed");
});

test("after a failed migration the next open goes on from the last whole one", async () => {
  const name = "interrupted.db";
  const { driver } = await openSchema(10, name);
  // Tables and indexes share one namespace in SQLite. From schema 10, migration 11 goes through
  // and the next one finds its name taken, so 11 is the version reported and kept.
  await driver.execAsync("CREATE TABLE idx_messages_edited_at (in_the_way)");
  const { records, opening } = openRecorded(driver);
  await expect(opening).rejects.toMatchObject({ kind: "migration", schemaVersion: 11, retryable: true });
  expect(records).toEqual([["database_migration_failed", { schemaVersion: 11 }]]);

  const again = await openMemoryDriver(name);
  expect(await getSchemaVersion(again)).toBe(11);
  await again.execAsync("DROP TABLE idx_messages_edited_at");
  expect((await openRecorded(again).opening).schemaVersion).toBe(LATEST_SCHEMA_VERSION);
});

test("a listener that throws is reported and doesn't fail the command", async () => {
  const { records, opening } = openRecorded(await openMemoryDriver());
  const db = await opening;
  db.events.subscribe(() => {
    throw new Error("broken screen");
  });
  await db.conversations.createConversation({ title: "Kept" });
  // The bus hands over no facts, so the second entry is undefined.
  expect(records.at(-1)).toEqual(["domain_event_listener_failed", undefined]);
});

test("the commands of a transaction stand or fall together, with their events", async () => {
  const { db, driver, events } = await openTestDatabase();
  const write = (title: string, fail: boolean) =>
    db.transaction(async (db) => {
      // This `db` shadows the outer one, whose commands would wait for the transaction while the
      // body waits for them.
      const { id } = await db.conversations.createConversation({ title });
      await db.sendMessage({ conversationId: id, text: title });
      // Events are held back until the commit. In the second call this also shows that those of
      // the undone transaction were dropped.
      expect(events).toEqual([]);
      if (fail) throw new Error("undone");
    });
  await expect(write("Lost", true)).rejects.toThrow("undone");
  await write("Kept", false);
  expect(await driver.getAllAsync("SELECT text FROM messages")).toEqual([{ text: "Kept" }]);
  expect(events.map((event) => event.type)).toEqual(["conversation.created", "message.created"]);
});
