/*
 * Turns plain objects into INSERT statements and runs them through a driver, so tests can fill
 * tables directly. `openSchema` configures a memory driver, migrates it, and returns it together
 * with the row helpers. The user "u" and the conversation "c" go in after the migrations, which
 * create their tables, and message rows refer to both by default.
 */
import {
  configureDatabase,
  migrateDatabase,
  migrations,
  type SqlDriver,
  type SqlParam,
  Transactor,
} from "@/database";
import { openMemoryDriver } from "@/database/memory";
import { rebuildUnspacedIndex } from "@/database/search/unspacedIndex";
import { createHeldClock } from "./database";

type Row = Record<string, SqlParam>;

const TIMES = { created_at_ms: 1, updated_at_ms: 1 };

/** Writes rows past every command, for tests of the schema itself. */
export function rawRows(driver: SqlDriver) {
  // The keys become the column list and the values are bound in the same order: `{ id, text }`
  // gives `(id,text) VALUES (?,?)`, as an array in a template joins with commas. Table and column
  // names go in unescaped.
  const insert = (table: string, row: Row) =>
    driver.runAsync(
      `INSERT INTO ${table} (${Object.keys(row)}) VALUES (${Object.keys(row).map(() => "?")})`,
      Object.values(row),
    );
  return {
    insert,
    user: (id: string) => insert("users", { id, ...TIMES }),
    conversation: (id: string, row: Row = {}) =>
      insert("conversations", { id, ...TIMES, last_activity_at_ms: 1, ...row }),
    // `row` is spread last, so a test can replace any default, even the id.
    message: (id: string, row: Row = {}) =>
      insert("messages", { id, conversation_id: "c", author_id: "u", text: id, ...TIMES, ...row }),
    draft: (conversationId: string, text: string) =>
      insert("drafts", { conversation_id: conversationId, text, ...TIMES }),
    relation: (source: string, type: string, target: string) =>
      insert("message_relations", {
        id: `${source} ${type} ${target}`,
        source_message_id: source,
        target_message_id: target,
        relation_type: type,
        created_at_ms: 1,
      }),
    async merge(id: string, destination: string, sources: string[]) {
      await insert("message_merges", {
        id,
        destination_message_id: destination,
        mode: "collapse",
        created_at_ms: 1,
      });
      // Positions count from 0 in the order given: sources "a" and "b" get 0 and 1.
      for (const [position, source] of sources.entries()) {
        await insert("message_merge_sources", { merge_id: id, source_message_id: source, position });
      }
    },
    /** The rows of a query, each as its values joined by spaces. */
    async lines(sql: string) {
      return (await driver.getAllAsync(sql)).map((row) => Object.values(row).join(" "));
    },
  };
}

/**
 * `version` counts migrations from the start of the list: 3 applies the first three.
 */
export function migrateTo(driver: SqlDriver, version: number) {
  return migrateDatabase(driver, new Transactor(driver), createHeldClock(), migrations.slice(0, version));
}

/** A file at that version, with the user "u" and the conversation "c". */
export async function openSchema(version = migrations.length, name?: string) {
  const driver = await openMemoryDriver(name);
  await configureDatabase(driver);
  await migrateTo(driver, version);
  if (version === migrations.length) await rebuildUnspacedIndex(driver);
  const rows = rawRows(driver);
  await rows.user("u");
  await rows.conversation("c");
  return { driver, ...rows };
}
