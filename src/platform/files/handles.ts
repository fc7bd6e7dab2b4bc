/*
 * Turns addresses into the browser's file and directory handles, and builds reading and locking on
 * top. `privatePath` checks and splits an address, and `walk` follows its names down from the
 * root, reusing the handles it has kept. The reader also takes the address of a named copy and
 * looks up the stored payload instead.
 */
import { nameOf } from "@/lib/errors";
import { isOutOfRoom } from "../storage/fullDisk";
import { fileNameOf, privatePath, storedUri } from "./addresses";
import type { FileLocks, FileReader } from "./fileSystem";
import { privateRoot } from "./privateRoot";

/** Directories this near the root are few and on the way to everything, so their handles are kept. */
const KEPT_DEPTH = 4;

/** A `TypeMismatchError` means that the name is a directory's where a file was looked for, or the reverse. */
export function nullIfAbsent(error: unknown): null {
  const name = nameOf(error);
  if (name === "NotFoundError" || name === "TypeMismatchError") return null;
  throw error;
}

export type Handles = ReturnType<typeof createHandles>;

/** Finds the browser's handles for addresses. Without `create`, what is missing rejects. */
export function createHandles(root: () => Promise<FileSystemDirectoryHandle>) {
  const kept = new Map<string, FileSystemDirectoryHandle>();

  async function walk(path: readonly string[], create: boolean): Promise<FileSystemDirectoryHandle> {
    // The root is the empty path. Names hold no slash, since `privatePath` refuses them, so two
    // paths can't share a key.
    const key = path.join("/");
    const known = kept.get(key);
    if (known) return known;
    const name = path.at(-1);
    const found = await (name === undefined
      ? root()
      : (await walk(path.slice(0, -1), create)).getDirectoryHandle(name, { create }));
    // For `documents/a/b/c/d` the handles down to `c` are kept, and `d` is looked up each time. A
    // failed look-up throws above and leaves nothing here.
    if (path.length <= KEPT_DEPTH) kept.set(key, found);
    return found;
  }

  // Being async, it turns a throw from `privatePath` into a rejection.
  const parent = async (uri: string, create = false) => walk(privatePath(uri).slice(0, -1), create);

  async function inParent<Handle>(
    uri: string,
    create: boolean,
    find: (directory: FileSystemDirectoryHandle, name: string) => Promise<Handle>,
  ): Promise<Handle> {
    const attempt = async () => find(await parent(uri, create), fileNameOf(uri));
    return attempt().catch((error) => {
      // Only a creating call is tried again, and only once. A look-up must report what is missing,
      // and a second attempt would not help a full disk.
      if (!create || isOutOfRoom(error)) throw error;
      // A kept directory may have been removed since.
      kept.clear();
      return attempt();
    });
  }

  return {
    parent,
    directory: (uri: string, create = false) =>
      inParent(uri, create, (directory, name) => directory.getDirectoryHandle(name, { create })),
    file: (uri: string, create = false) =>
      inParent(uri, create, (directory, name) => directory.getFileHandle(name, { create })),
  };
}

export function createFileReader(handles: Handles): FileReader {
  return {
    async read(uri) {
      const stored = storedUri(uri);
      const file = await handles
        .file(stored)
        .then((handle) => handle.getFile())
        .catch(nullIfAbsent);
      // The wrapper gives the payload the name at the end of the requested address.
      return file && stored !== uri ? new File([file], fileNameOf(uri)) : file;
    },
    async exists(uri) {
      if (await handles.file(storedUri(uri)).catch(nullIfAbsent)) return true;
      return (await handles.directory(uri).catch(nullIfAbsent)) !== null;
    },
  };
}

export const browserHandles = createHandles(privateRoot);

const lockName = (name: string) => `orvelline.files.${name}`;

export const browserLocks: FileLocks = {
  withLock: async (name, work) => navigator.locks.request(lockName(name), work),
  // The browser passes null for the lock when somebody else holds it.
  withLockIfFree: async (name, work) =>
    navigator.locks.request(lockName(name), { ifAvailable: true }, (lock) => (lock ? work() : undefined)),
};
