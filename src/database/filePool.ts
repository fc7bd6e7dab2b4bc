import sqlite3InitModule, { type SAHPoolUtil, type Sqlite3Static } from "@sqlite.org/sqlite-wasm";
import { DATABASE_FOLDER } from "@/platform/files/addresses";
import { keepTrialFile } from "@/platform/files/room";
import { whenReleased } from "@/platform/files/syncFile";
import { whenLoaded } from "@/platform/lazyCode";
import { withoutTrialFile } from "@/platform/storage/fullDisk";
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
const TRIAL_NAME = "/room";

/** Compiles the engine. It touches no file, so it may run before this page owns the notebook. */
export function loadEngine(): Promise<Sqlite3Static> {
  // The other ways to reach private files would start workers of their own.
  Object.assign(globalThis, {
    sqlite3ApiConfig: { disable: { vfs: { kvvfs: true, opfs: true, "opfs-wl": true } } },
  });
  return whenLoaded(sqlite3InitModule());
}

function installPool(sqlite3: Sqlite3Static): Promise<SAHPoolUtil> {
  const options = {
    directory: DATABASE_FOLDER,
    initialCapacity: CAPACITY,
    // Without this, a start that fails deletes the whole directory, and the notebook with it.
    preserveOnInitFailure: true,
    forceReinitIfPreviouslyFailed: true,
    verbosity: 0 as const,
  };
  return whenReleased(() => withoutTrialFile(() => sqlite3.installOpfsSAHPoolVfs(options)));
}

/** Throws an error of the disk unless it takes a further megabyte. It makes no file: the pool has some to spare. */
function proveRoom(files: SAHPoolUtil): void {
  // What a worker has left that was ended in the middle would be written over, which proves nothing.
  files.unlink(TRIAL_NAME);
  const db = new files.OpfsSAHPoolDb(TRIAL_NAME);
  try {
    db.exec("PRAGMA journal_mode = off; CREATE TABLE room AS SELECT zeroblob(1048576)");
  } finally {
    db.close();
    files.unlink(TRIAL_NAME);
  }
}

export async function openFilePool(sqlite3: Sqlite3Static): Promise<FilePool> {
  const files = await installPool(sqlite3);
  // A first start that was cut short leaves a pool with too few files.
  await files.reserveMinimumCapacity(CAPACITY);
  // Nothing waits for it. It fails once another page has taken the files, whose worker then sees to it.
  keepTrialFile(() => proveRoom(files)).catch(() => {});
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
