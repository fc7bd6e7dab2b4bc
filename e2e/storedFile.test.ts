/*
 * Checks what becomes of the stored notebook across reloads, schema versions, a failed migration
 * and a move to another device. The first two tests look past the app into the database file with
 * `onStoredFile` and judge it by the highest version recorded there. The third stays with the
 * app's own export and restore.
 */
import type { Sqlite3Static } from "@sqlite.org/sqlite-wasm";
import type { Page } from "playwright-core";
import { expect, it } from "vitest";
import {
  LATEST_SCHEMA_VERSION,
  migrateDatabase,
  migrations,
  systemClock,
  Transactor,
  toSqlDriver,
} from "@/database";
import { openMemoryConnection } from "@/database/memory";
import { MIGRATION_FAILED_COPY, NEWER_SCHEMA_COPY } from "@/strings/recovery";
import { plantDatabaseFile, whenOpen } from "../tools/device.ts";
import { startApp } from "./support/app.ts";

/** Runs one statement on the stored file, which the app must have closed, and answers its values. */
function onStoredFile(page: Page, sql: string) {
  // Runs in the page's last listed worker, where the engine is already loaded. Rows are flattened
  // into one list, so a single value comes back as `[value]`.
  return page
    .workers()
    .at(-1)
    ?.evaluate(async (sql) => {
      const { oo1 } = await (self as unknown as { engine: Promise<Sqlite3Static> }).engine;
      const db = new oo1.DB("/orvelline.db", "w", "opfs-sahpool");
      // Comes before the first query, since SQLite can open a WAL database without shared memory
      // only in exclusive locking mode.
      db.exec("PRAGMA locking_mode = exclusive");
      const values = db.selectArrays(sql).flat();
      db.close();
      return values;
    }, sql);
}

const VERSION = "SELECT max(version) FROM schema_migrations";

it("makes its user once, and leaves a file of a newer version alone", async () => {
  const app = await startApp({ build: "instrumented" });
  const page = await app.open();
  const user = async () => (await whenOpen(page)).evaluate(() => orvelline.db.localUserId);
  const first = await user();
  await page.reload();
  expect(await user()).toBe(first);
  // Gives the file free for `onStoredFile`, which opens it a second time.
  await page.evaluate(() => orvelline.db.close());
  expect(await onStoredFile(page, "SELECT id FROM users")).toEqual([first]);
  expect(await onStoredFile(page, VERSION)).toEqual([LATEST_SCHEMA_VERSION]);

  await onStoredFile(page, `INSERT INTO schema_migrations VALUES (${LATEST_SCHEMA_VERSION + 1}, 1)`);
  await page.reload();
  await page.getByText(NEWER_SCHEMA_COPY.title).waitFor();
  expect(await onStoredFile(page, VERSION)).toEqual([LATEST_SCHEMA_VERSION + 1]);
});

it("goes on from the last whole migration after one has failed", async () => {
  const connection = await openMemoryConnection();
  const driver = toSqlDriver(connection);
  await migrateDatabase(driver, new Transactor(driver), systemClock, migrations.slice(0, 10));
  // A table and an index can't share a name in SQLite. The app therefore gets through migration 11
  // and fails on the one that wants this name.
  await driver.execAsync("CREATE TABLE idx_messages_edited_at (in_the_way)");
  const { device, server } = await startApp({ build: "instrumented" });
  const page = await device.context.newPage();
  await plantDatabaseFile(page, server.origin, connection.sqlite3.capi.sqlite3_js_db_export(connection.db));

  await page.goto(server.origin);
  await page.getByText(MIGRATION_FAILED_COPY.title).waitFor();
  expect(await onStoredFile(page, VERSION)).toEqual([11]);
  // With the obstacle gone, the button's new attempt goes on from version 11 in the same file.
  await onStoredFile(page, "DROP TABLE idx_messages_edited_at");
  await page.getByRole("button").click();
  expect(await (await whenOpen(page)).evaluate(() => orvelline.db.schemaVersion)).toBe(LATEST_SCHEMA_VERSION);
});

it("carries a notebook to another device as a file, and refuses a damaged one", async () => {
  // Two servers and two browsers, so the text passed between them is all they share.
  const [from, to] = (await Promise.all(
    [0, 1].map(async () => whenOpen(await (await startApp({ build: "instrumented" })).open())),
  )) as [Page, Page];
  const exported = (page: Page) =>
    page.evaluate(async () => (await orvelline.db.portable.exportSnapshotFile()).file.text());
  const restore = (text: string) =>
    to.evaluate(
      (text) =>
        orvelline.db.portable.restoreSnapshotFile(new Blob([text])).then(
          () => "restored",
          (error) => `${error.name}: ${error.reason}`,
        ),
      text,
    );
  await from.evaluate(() => orvelline.db.development?.fillNotebook({ messages: 200, showcase: true }));
  // A restore leaves the Recycle Bin out.
  await from.evaluate(() => orvelline.db.purgeExpiredConversations(Number.MAX_SAFE_INTEGER));
  const text = await exported(from);

  // Without its last 100 characters the JSON is never closed. The same device must still accept
  // the whole text afterwards.
  expect(await restore(text.slice(0, -100))).toBe("SnapshotInvalidError: not JSON");
  expect(await restore(text)).toBe("restored");
  // Reads the copy back from storage and not from what the page still held.
  await to.reload();
  const copy = JSON.parse(await exported(await whenOpen(to)));
  // The time of the export is the one field allowed to differ, so it is taken from the copy.
  expect(copy).toEqual({ ...JSON.parse(text), createdAtMs: copy.createdAtMs });
});
