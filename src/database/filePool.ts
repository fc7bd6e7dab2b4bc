import sqlite3InitModule, { type SAHPoolUtil, type Sqlite3Static } from "@sqlite.org/sqlite-wasm";
import { whenLoaded } from "@/platform/lazyCode";
import { isOutOfRoom, withoutTrialFile } from "@/platform/storage/fullDisk";
import type { SqliteConnection } from "./driver";

/** The database files in the browser's private storage. Only one worker can hold them at a time. */
export interface FilePool {
  /** The directory is a path inside the pool; without one the file lies at its top. */
  open(name: string, directory?: string): SqliteConnection;
  /** The pool's own operations, for development tools. */
  files: SAHPoolUtil;
}

// Two databases, each with a log and, while it is first made, a journal; and one temporary file.
const CAPACITY = 8;
const RELEASE_RETRY_MS = 50;
const RELEASE_RETRIES = 100;

/** Compiles the engine. It touches no file, so it may run before this page owns the notebook. */
export function loadEngine(): Promise<Sqlite3Static> {
  // The other ways to reach private files would start workers of their own.
  Object.assign(globalThis, {
    sqlite3ApiConfig: { disable: { vfs: { kvvfs: true, opfs: true, "opfs-wl": true } } },
  });
  return whenLoaded(sqlite3InitModule());
}

/** WebKit has the second name for a file that another worker holds. */
const isStillHeld = (error: unknown) =>
  error instanceof Error && ["NoModificationAllowedError", "InvalidStateError"].includes(error.name);

async function installPool(sqlite3: Sqlite3Static): Promise<SAHPoolUtil> {
  const options = {
    directory: "SQLite",
    initialCapacity: CAPACITY,
    // Without this, a start that fails deletes the whole directory, and the notebook with it.
    preserveOnInitFailure: true,
    forceReinitIfPreviouslyFailed: true,
    verbosity: 0 as const,
  };
  const install = () => sqlite3.installOpfsSAHPoolVfs(options);
  for (let retries = 0; ; retries++) {
    try {
      return await install().catch((error) =>
        isOutOfRoom(error) ? withoutTrialFile(install) : Promise.reject(error),
      );
    } catch (error) {
      // The browser frees the files of a worker that has just ended a little later than its lock.
      if (!isStillHeld(error) || retries === RELEASE_RETRIES) throw error;
      await new Promise((resolve) => setTimeout(resolve, RELEASE_RETRY_MS));
    }
  }
}

export async function openFilePool(sqlite3: Sqlite3Static): Promise<FilePool> {
  const files = await installPool(sqlite3);
  // A first start that was cut short leaves a pool with too few files.
  await files.reserveMinimumCapacity(CAPACITY);
  return {
    files,
    open(name, directory = "") {
      const db = new files.OpfsSAHPoolDb(`${directory}/${name}`);
      // The pool has no shared memory, so a write-ahead log works only under a lock that is never given up.
      db.exec("PRAGMA locking_mode = exclusive");
      return { sqlite3, db };
    },
  };
}
