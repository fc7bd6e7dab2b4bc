/*
 * Checks a full migration run, a repeated one, a file newer than the known list, and migrations
 * that fail. The failing cases use a list of two small migrations of which the second breaks, to
 * show that the first stays applied and the second leaves nothing behind.
 */
import { expect, test } from "vitest";
import { createHeldClock } from "@/testing/database";
import { migrateTo, openSchema } from "@/testing/rawRows";
import {
  getSchemaVersion,
  LATEST_SCHEMA_VERSION,
  type Migration,
  migrateDatabase,
  migrations,
  Transactor,
} from ".";
import { openMemoryDriver } from "./memory";

test("a new file reaches the latest version, and a second run applies nothing", async () => {
  const driver = await openMemoryDriver();
  expect(await migrateTo(driver, migrations.length)).toEqual({ from: 0, to: LATEST_SCHEMA_VERSION });
  expect(await migrateTo(driver, migrations.length)).toEqual({
    from: LATEST_SCHEMA_VERSION,
    to: LATEST_SCHEMA_VERSION,
  });
});

test("a newer file is refused", async () => {
  const { driver } = await openSchema();
  // The file is at the latest version while this run knows nothing above 24, so the error must
  // carry both numbers.
  await expect(migrateTo(driver, 24)).rejects.toMatchObject({
    name: "SchemaTooNewError",
    message: `schema version ${LATEST_SCHEMA_VERSION} is newer than 24`,
    version: LATEST_SCHEMA_VERSION,
    latestKnown: 24,
  });
});

const first = { version: 1, name: "first", sql: "CREATE TABLE kept (a)" };
const second = { version: 2, name: "second", sql: "CREATE TABLE lost (a);" };

// In the first two cases the table "lost" has already been created when the failure comes, so it
// must be rolled back. The gap is different: version 3 is refused after 1 before any of its SQL
// runs.
test.each<[string, Migration, string]>([
  ["a failing script", { ...second, sql: `${second.sql} NONSENSE` }, "syntax error"],
  ["a failing backfill", { ...second, backfill: () => Promise.reject(new Error("no room")) }, "no room"],
  ["a gap", { ...second, version: 3 }, "expected version 2"],
])("%s leaves the file at the version before", async (_, broken, cause) => {
  const driver = await openMemoryDriver();
  await expect(
    migrateDatabase(driver, new Transactor(driver), createHeldClock(), [first, broken]),
  ).rejects.toMatchObject({
    name: "MigrationError",
    version: broken.version,
    cause: { message: expect.stringContaining(cause) },
  });
  expect(await getSchemaVersion(driver)).toBe(1);
  expect(await driver.getAllAsync("SELECT name FROM sqlite_schema WHERE name IN ('kept', 'lost')")).toEqual([
    { name: "kept" },
  ]);
});
