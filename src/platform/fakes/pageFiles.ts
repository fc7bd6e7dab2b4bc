/*
 * Joins `createPageFiles` to a disk in memory: each operation handed over is called by name on
 * `files`, with `files` as its `this`.
 */
import { createPageFiles } from "../files/pageFileSystem";
import { createMemoryDisk } from "./memoryDisk";

export { holdFile, releaseFile } from "../files/heldFiles";

/** The disk behind `fileSystem`; `fakeDisk.clear()` empties it. */
export const fakeDisk = createMemoryDisk();

const files = fakeDisk.start();

export const { fileSystem, readFile, onFileChange } = createPageFiles(files, (operation, args) =>
  Reflect.apply(files[operation], files, args),
);
