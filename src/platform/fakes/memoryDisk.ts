/*
 * Keeps a tree of files and directories in one map from path to content, and wraps it in objects
 * shaped like the browser's file handles. The real reader and file work run on these, so a test
 * exercises their code. Each run started on a disk shares its entries, and changes go through a
 * hook that may throw, which lets a test cut a run short and start another on what was left.
 */
import type { FileLocks, FileSystem } from "../files/fileSystem";
import { createFileWork } from "../files/fileWork";
import { createFileReader, createHandles } from "../files/handles";
import type { Room } from "../files/room";

interface StoredFile {
  bytes: Uint8Array<ArrayBuffer>;
  lastModified: number;
}

const refuse = (name: string): never => {
  throw new DOMException(name, name);
};

function createLocks(): FileLocks {
  const last = new Map<string, Promise<unknown>>();
  function withLock<Result>(name: string, work: () => Promise<Result>): Promise<Result> {
    // Work under one name runs in the order of the calls, each after the one before has settled.
    const result = (last.get(name) ?? Promise.resolve()).then(work).finally(() => {
      // Only the last in the queue clears the name; an earlier one would make the lock look free
      // while others wait.
      if (last.get(name) === done) last.delete(name);
    });
    // A failure reaches its own caller through `result`, but is swallowed here so that the next in
    // the queue still runs.
    const done = result.catch(() => {});
    last.set(name, done);
    return result;
  }
  return {
    withLock,
    withLockIfFree: async (name, work) => (last.has(name) ? undefined : withLock(name, work)),
  };
}

/** The browser's private files in memory, down to the handles, so that the real file code runs on them. */
export function createMemoryDisk() {
  /** By path; null is a directory. */
  const entries = new Map<string, StoredFile | null>();
  const usedBytes = () => [...entries.values()].reduce((sum, file) => sum + (file?.bytes.length ?? 0), 0);
  // The slash keeps a sibling out: "/a" finds "/a/x" but not "/ab".
  const below = (path: string) => [...entries.keys()].filter((key) => key.startsWith(`${path}/`));

  /** One run of the app on this disk. `beforeChange` comes before each single change, and may throw. */
  function start(beforeChange = () => {}): FileSystem {
    function put(path: string, bytes: Uint8Array<ArrayBuffer> | null) {
      // Before the entry is touched, so a throw leaves the disk as it was.
      beforeChange();
      // Null passes through as a directory, while an empty array is truthy and becomes an empty
      // file.
      entries.set(path, bytes && { bytes, lastModified: Date.now() });
    }
    // A directory's null is refused here like a missing path.
    const stored = (path: string) => entries.get(path) ?? refuse("NotFoundError");

    const fileAt = (path: string) => ({
      // The stored entry also serves as the options, from which the file takes its `lastModified`.
      getFile: async () => new File([stored(path).bytes], path.split("/").at(-1) as string, stored(path)),
      async move(directory: { path: string }, name: string) {
        if (disk.refusesMoves) refuse("NotAllowedError");
        // Once for both steps, so a move happens whole or not at all.
        beforeChange();
        entries.set(`${directory.path}/${name}`, stored(path));
        entries.delete(path);
      },
      async createWritable() {
        const content: Blob[] = [];
        return {
          write: async (file: File) => void content.push(file),
          // What was written gathers in `content` and replaces the file only on closing; until
          // then the old bytes stay.
          close: async () => put(path, new Uint8Array(await new Blob(content).arrayBuffer())),
        };
      },
      createSyncAccessHandle: async () => ({
        getSize: () => stored(path).bytes.length,
        truncate: (size: number) => put(path, stored(path).bytes.slice(0, size)),
        write(bytes: Uint8Array, { at }: { at: number }) {
          if (usedBytes() + bytes.length > disk.capacity) refuse("QuotaExceededError");
          // Never shorter than before, and a gap is filled with zeros: 3 bytes written at 6 into a
          // file of 4 make 9, with zeros at 4 and 5.
          const grown = new Uint8Array(Math.max(stored(path).bytes.length, at + bytes.length));
          grown.set(stored(path).bytes);
          grown.set(bytes, at);
          put(path, grown);
          return bytes.length;
        },
        flush() {},
        close() {},
      }),
    });

    function directoryAt(path: string) {
      // The root has no entry of its own and is there even on an empty disk.
      const assertThere = () => path === "" || entries.has(path) || refuse("NotFoundError");
      function child(name: string, isFile: boolean, create: boolean) {
        assertThere();
        const childPath = `${path}/${name}`;
        if (!entries.has(childPath)) {
          if (!create) refuse("NotFoundError");
          put(childPath, isFile ? new Uint8Array() : null);
        }
        // Both sides say whether it is a file, so a directory asked for as a file is refused, and
        // the reverse.
        return (entries.get(childPath) !== null) === isFile ? childPath : refuse("TypeMismatchError");
      }
      return {
        path,
        getFileHandle: async (name: string, { create = false } = {}) => fileAt(child(name, true, create)),
        getDirectoryHandle: async (name: string, { create = false } = {}) =>
          directoryAt(child(name, false, create)),
        async *values() {
          assertThere();
          for (const key of below(path)) {
            const name = key.slice(path.length + 1);
            // `below` gives all depths; a further slash marks an entry of a subdirectory.
            if (!name.includes("/")) yield { name, kind: entries.get(key) ? "file" : "directory" };
          }
        },
        async removeEntry(name: string) {
          const childPath = `${path}/${name}`;
          if (!entries.has(childPath)) refuse("NotFoundError");
          beforeChange();
          for (const key of [childPath, ...below(childPath)]) {
            // Directories and files truncated to nothing don't count.
            if (entries.get(key)?.bytes.length) disk.removedWithBytes += 1;
            entries.delete(key);
          }
        },
      };
    }

    const handles = createHandles(async () => directoryAt("") as unknown as FileSystemDirectoryHandle);
    const room: Room = {
      async prove() {
        // A full disk is refused here already, though a write may fill it to exactly its capacity.
        if (usedBytes() >= disk.capacity) refuse("QuotaExceededError");
      },
      used() {},
    };
    // The locks are new in each run, while the entries outlast it.
    return { ...createFileReader(handles), ...createFileWork(handles, room), ...createLocks() };
  }

  const disk = {
    start,
    /** In bytes. A disk that has reached it takes no new entry either. */
    capacity: Number.POSITIVE_INFINITY,
    /** As Chromium did on Android. */
    refusesMoves: false,
    /** How many files went without having been emptied. */
    removedWithBytes: 0,
    usedBytes,
    /** The paths of all entries below an address, from there. */
    pathsBelow(uri: string): string[] {
      const path = uri.slice("file://".length);
      return below(path).map((key) => key.slice(path.length + 1));
    },
    clear() {
      entries.clear();
      Object.assign(disk, { capacity: Number.POSITIVE_INFINITY, refusesMoves: false });
    },
  };
  return disk;
}
