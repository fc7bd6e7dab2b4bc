import { toSqlDriver } from "@/database";
import { type FilePool, loadEngine, openFilePool } from "@/database/filePool";
import { type KeyValueFile, openKeyValueFile } from "@/database/keyValueFile";
import { browserRoom } from "@/platform/files/room";
import { keepHandlesOfLibraries } from "@/platform/files/syncFile";
import { privateDocuments } from "@/platform/storage/privateDocuments";
import { databaseDirectory, KEY_VALUE_FILE_NAME } from "@/platform/storage/storageDirectories";
import { DATA_WORKER_LOCK, holdLock } from "@/platform/worker/locks";
import { serveCalls } from "@/platform/worker/rpc";
import { createDatabaseService } from "@/repositories/service";

// The worker before this one has been ended by then. Safari is said to keep the lock of some for good.
const LOCK_LIMIT_MS = 5000;

// SQLite opens its files without keeping their handles.
keepHandlesOfLibraries();

// Nothing is awaited at the top level: messages that arrived meanwhile would be lost.
const engine = loadEngine();
// The benchmarks ask it for the size of its memory.
if (__DEVELOPMENT_BUILD__) Object.assign(self, { engine });

let pool: FilePool;
let keyValueFile: KeyValueFile | undefined;

const database = createDatabaseService(self, async (name, directory) =>
  toSqlDriver(pool.open(name, directory)),
);

serveCalls(self, {
  async takeFiles() {
    await holdLock(DATA_WORKER_LOCK, AbortSignal.timeout(LOCK_LIMIT_MS));
    pool = await openFilePool(await engine);
  },
  /** The files are freed as the worker ends. To close one that the browser has deleted would hang it for good. */
  async closeDatabases() {
    await database.members.close?.();
    keyValueFile?.close();
  },
  database,
  documents: privateDocuments,
  room: browserRoom,
  get storage(): KeyValueFile {
    keyValueFile ??= openKeyValueFile(pool.open(KEY_VALUE_FILE_NAME, databaseDirectory(KEY_VALUE_FILE_NAME)));
    return keyValueFile;
  },
});
