/*
 * Gives a browser a filled notebook of a chosen size. The notebook is built in memory in this
 * process, exported to a database file in the cache and described by a JSON file beside it; later
 * runs with the same size only read the two. The Japanese texts and the photo records are put in
 * with plain SQL after the ordinary filling. The file is planted in the browser before the app is
 * opened on it.
 */
import { existsSync, mkdirSync, readFileSync, writeFileSync } from "node:fs";
import { join } from "node:path";
import type { Page } from "playwright-core";
import {
  LATEST_SCHEMA_VERSION,
  rebuildSearchIndex,
  type SqlDriver,
  toSqlDriver,
  uuidIdGenerator,
} from "@/database";
import { openMemoryConnection } from "@/database/memory";
import { type FilledNotebook, fillNotebook } from "@/repositories/development/fillNotebook";
import { openOrvellineDatabase } from "@/repositories/open";
import { CACHE } from "../tools/builds.ts";
import { plantDatabaseFile, whenOpen } from "../tools/device.ts";
import { japaneseNotes } from "./japaneseNotes.ts";

/** The first conversation holds half of all messages. */
export interface NotebookSize {
  messages: number;
  conversations: number;
  /** English unless given. */
  language?: "ja";
  /** So many messages, spread evenly, carry the record of a photo. There are no files behind them. */
  attachments?: number;
}

/**
 * Takes every n-th message by rowid: 5,000 photos in 50,000 messages make the step 10, so rows 1,
 * 11, 21 and so on. An asset gets the id of its message, which lets the second insert pair the two
 * without a join. That insert links every asset in the table, so there must be none before.
 */
async function attachPhotoRecords(driver: SqlDriver, count: number, messages: number): Promise<void> {
  await driver.execAsync(`
    INSERT INTO assets (id, kind, mime_type, display_name, size_bytes, width, height, storage_key, created_at_ms)
      SELECT id, 'image', 'image/jpeg', 'photo.jpg', 1000000 + rowid, 1200, 900, 'm-' || id, created_at_ms
      FROM messages WHERE rowid % ${Math.floor(messages / count)} = 1 LIMIT ${count};
    INSERT INTO message_assets (message_id, asset_id, position) SELECT id, id, 0 FROM assets`);
}

async function rewriteInJapanese(driver: SqlDriver): Promise<void> {
  const rows = await driver.getAllAsync<{ id: string }>("SELECT id FROM messages ORDER BY rowid");
  const texts = japaneseNotes(rows.length);
  // One transaction holds the new texts, the removed marks and the rebuilt index, so they take
  // effect together and the many updates don't each commit.
  await driver.execAsync("BEGIN; DELETE FROM message_text_marks");
  for (const [index, { id }] of rows.entries()) {
    await driver.runAsync("UPDATE messages SET text = ? WHERE id = ?", [texts[index] ?? null, id]);
  }
  await rebuildSearchIndex(driver);
  await driver.execAsync("COMMIT");
}

/** The file of a notebook of this size; it is made once and kept. */
async function cachedNotebook(size: NotebookSize): Promise<{ file: string; filled: FilledNotebook }> {
  // Each part of the size is in the name, as is the schema version, so a change of either makes a
  // new file. A change to the code that fills the notebook isn't in it: delete the cached files
  // after one.
  const name = join(
    CACHE,
    `notebook-v${LATEST_SCHEMA_VERSION}-${size.messages}-in-${size.conversations}${size.language ?? ""}${size.attachments ? `-with-${size.attachments}` : ""}`,
  );
  // The JSON file is written last, so where it exists the database beside it was written in full.
  if (!existsSync(`${name}.json`)) {
    console.log(`Filling a notebook with ${size.messages} messages…`);
    const connection = await openMemoryConnection();
    const driver = toSqlDriver(connection);
    const db = await openOrvellineDatabase(driver, { ids: uuidIdGenerator });
    const filled = await fillNotebook(db, driver, { ...size, showcase: false });
    if (size.language === "ja") await rewriteInJapanese(driver);
    if (size.attachments) await attachPhotoRecords(driver, size.attachments, size.messages);
    mkdirSync(CACHE, { recursive: true });
    writeFileSync(`${name}.db`, connection.sqlite3.capi.sqlite3_js_db_export(connection.db));
    writeFileSync(`${name}.json`, JSON.stringify(filled));
    await db.close();
  }
  return { file: `${name}.db`, filled: JSON.parse(readFileSync(`${name}.json`, "utf8")) };
}

/** Gives the page's browser a notebook of this size, and opens the app on it at "/". */
export async function openNotebook(page: Page, origin: string, size: NotebookSize): Promise<FilledNotebook> {
  const { file, filled } = await cachedNotebook(size);
  await plantDatabaseFile(page, origin, file);
  await page.goto(origin);
  await whenOpen(page);
  return filled;
}
