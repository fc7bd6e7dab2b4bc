import sqlite3InitModule, { type Sqlite3Static } from "@sqlite.org/sqlite-wasm";
import { type SqlDriver, type SqliteConnection, toSqlDriver } from "./driver";

let engine: Promise<Sqlite3Static> | undefined;

/**
 * The product's engine without a disk, for tests and scripts. A file with a name outlives its
 * connection and can be opened again within the process.
 */
export async function openMemoryConnection(name?: string): Promise<SqliteConnection> {
  engine ??= sqlite3InitModule();
  const sqlite3 = await engine;
  return { sqlite3, db: new sqlite3.oo1.DB(name ? `/${name}` : ":memory:", "c") };
}

export async function openMemoryDriver(name?: string): Promise<SqlDriver> {
  return toSqlDriver(await openMemoryConnection(name));
}
