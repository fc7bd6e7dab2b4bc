import { createEntries } from "./entries";
import type { FileSystem } from "./fileSystem";
import { createFileWork } from "./fileWork";
import { browserHandles, browserLocks, createFileReader } from "./handles";
import { browserRoom } from "./room";
import { openSync, type SyncFile } from "./syncFile";

/** The private files as any worker has them. The page has `fileSystem` of `pageFiles`. */
export const privateFiles: FileSystem = {
  ...createFileReader(browserHandles),
  ...createFileWork(browserHandles, browserRoom),
  ...browserLocks,
};

const entries = createEntries(browserHandles, browserRoom);

/** For writing piece by piece, with `writeWhole`. Makes the file and its parents when they are missing. */
export async function openSyncFile(uri: string): Promise<SyncFile> {
  return openSync(await entries.file(uri));
}
