import type { KeyValueStore } from "@/platform/storage/keyValue";
import type { SqliteConnection } from "./driver";

export type KeyValueEntries = [key: string, value: string][];

/** The lasting copy of `Storage`, in a SQLite file of its own. */
export interface KeyValueFile extends KeyValueStore {
  entries(): KeyValueEntries;
  /** Makes the file hold exactly these entries, writing only what differs. */
  replaceAll(entries: KeyValueEntries): void;
  close(): void;
}

export function openKeyValueFile({ db }: SqliteConnection): KeyValueFile {
  try {
    // The page holds the same values, so a write here needn't make commands wait for the disk.
    db.exec(`PRAGMA journal_mode = WAL; PRAGMA synchronous = NORMAL;
      CREATE TABLE IF NOT EXISTS storage (key TEXT NOT NULL PRIMARY KEY, value TEXT)`);
    if (db.selectValue("PRAGMA user_version") !== 1) db.exec("PRAGMA user_version = 1");
  } catch (error) {
    db.close();
    throw error;
  }
  const file: KeyValueFile = {
    getItemSync: (key) =>
      (db.selectValue("SELECT value FROM storage WHERE key = ?", [key]) ?? null) as string | null,
    setItemSync: (key, value) =>
      void db.exec({ sql: "INSERT OR REPLACE INTO storage (key, value) VALUES (?, ?)", bind: [key, value] }),
    removeItemSync: (key) => void db.exec({ sql: "DELETE FROM storage WHERE key = ?", bind: [key] }),
    entries: () =>
      db.selectArrays("SELECT key, value FROM storage WHERE value IS NOT NULL") as KeyValueEntries,
    replaceAll(entries) {
      const leftOver = new Map(file.entries());
      db.transaction(() => {
        for (const [key, value] of entries) {
          if (leftOver.get(key) !== value) file.setItemSync(key, value);
          leftOver.delete(key);
        }
        for (const key of leftOver.keys()) file.removeItemSync(key);
      });
    },
    close: () => db.close(),
  };
  return file;
}
