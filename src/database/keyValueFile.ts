import { COPY_NUMBER_KEY, type StorageChange, type StorageEntry } from "@/platform/storage/keyValue";
import type { SqliteConnection } from "./driver";

/** The lasting copy of `Storage`, in a SQLite file of its own. */
export interface KeyValueFile {
  /** Everything in the file, when it was copied after the copy of this number; otherwise nothing. */
  entriesAfter(copyNumber: number): StorageEntry[];
  write(changes: readonly StorageChange[]): void;
  /** Makes the file hold exactly these entries, writing only what differs. */
  replaceAll(entries: readonly StorageEntry[]): void;
  close(): void;
}

export function openKeyValueFile({ db }: SqliteConnection): KeyValueFile {
  try {
    // Every start waits until the log has been read, so it is kept short.
    db.exec("PRAGMA wal_autocheckpoint = 100");
    if (db.selectValue("PRAGMA user_version") !== 1)
      db.exec(`PRAGMA journal_mode = WAL;
        CREATE TABLE IF NOT EXISTS storage (key TEXT NOT NULL PRIMARY KEY, value TEXT);
        PRAGMA user_version = 1`);
  } catch (error) {
    db.close();
    throw error;
  }
  const file: KeyValueFile = {
    entriesAfter(copyNumber) {
      const number = db.selectValue("SELECT value FROM storage WHERE key = ?", [COPY_NUMBER_KEY]) ?? 0;
      if (Number(number) <= copyNumber) return [];
      // The number comes last, so that a page which dies as it takes these over begins anew.
      const sql = "SELECT key, value FROM storage WHERE value IS NOT NULL ORDER BY key = ?";
      return db.selectArrays(sql, [COPY_NUMBER_KEY]) as StorageEntry[];
    },
    write: (changes) =>
      db.transaction(() => {
        for (const [key, value] of changes) {
          if (value === null) db.exec({ sql: "DELETE FROM storage WHERE key = ?", bind: [key] });
          else
            db.exec({ sql: "INSERT OR REPLACE INTO storage (key, value) VALUES (?, ?)", bind: [key, value] });
        }
      }),
    replaceAll(entries) {
      const leftOver = new Map(file.entriesAfter(-1));
      const changes: StorageChange[] = entries.filter(([key, value]) => {
        const stored = leftOver.get(key);
        leftOver.delete(key);
        return stored !== value;
      });
      for (const key of leftOver.keys()) changes.push([key, null]);
      file.write(changes);
    },
    close: () => db.close(),
  };
  return file;
}
