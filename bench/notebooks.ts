import { existsSync, mkdirSync, readFileSync, writeFileSync } from "node:fs";
import { join } from "node:path";
import type { Page } from "playwright-core";
import { LATEST_SCHEMA_VERSION, toSqlDriver, uuidIdGenerator } from "@/database";
import { openMemoryConnection } from "@/database/memory";
import { type FilledNotebook, fillNotebook } from "@/repositories/development/fillNotebook";
import { openOrvellineDatabase } from "@/repositories/open";
import { CACHE } from "../tools/builds.ts";
import { plantDatabaseFile, whenOpen } from "../tools/device.ts";

/** The first conversation holds half of all messages. */
export interface NotebookSize {
  messages: number;
  conversations: number;
}

/** The file of a notebook of this size; it is made once and kept. */
async function cachedNotebook(size: NotebookSize): Promise<{ file: string; filled: FilledNotebook }> {
  const name = join(CACHE, `notebook-v${LATEST_SCHEMA_VERSION}-${size.messages}-in-${size.conversations}`);
  if (!existsSync(`${name}.json`)) {
    console.log(`Filling a notebook with ${size.messages} messages…`);
    const connection = await openMemoryConnection();
    const driver = toSqlDriver(connection);
    const db = await openOrvellineDatabase(driver, { ids: uuidIdGenerator });
    const filled = await fillNotebook(db, driver, { ...size, showcase: false });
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
