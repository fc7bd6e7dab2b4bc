/*
 * Runs the directories against a disk that is only a map from path to content, so that a whole
 * move shows in a comparison of `files()` with the expected entries. The functions imported by
 * name were made without a layout and serve as the default.
 */
import { describe, expect, it } from "vitest";
import type { FileOperations } from "./fileMove";
import { createStorageDirectories, databaseDirectory, importsRootDirectory } from "./storageDirectories";

/**
 * The private database folder is an encoded URI with a slash at its end; `databaseDirectory`
 * answers it as "/private/My Data", decoded and without that slash.
 */
const layout = {
  legacySqlite: "/old/",
  privateSqlite: "file:///private/My%20Data/",
  legacyImports: "/old/imports",
  privateRoot: "/private",
};
const PRIVATE_FILE = "file:///private/My%20Data/orvelline.db";

function setUp(initial: Record<string, string>, faults: Partial<FileOperations> = {}) {
  const disk = new Map(Object.entries(initial));
  const ops: FileOperations = {
    exists: (path) => disk.has(path),
    size: (path) => disk.get(path)?.length ?? 0,
    makeDirectory() {},
    copy: (from, to) => void disk.set(to, disk.get(from) as string),
    // Goes through `ops`, so a fault put in for `copy` also strikes here.
    rename(from, to) {
      ops.copy(from, to);
      disk.delete(from);
    },
    remove: (path) => void disk.delete(path),
    ...faults,
  };
  return { files: () => Object.fromEntries(disk), ...createStorageDirectories({ layout, ops }) };
}

describe("storage directories", () => {
  it("keeps to the defaults without a layout", () => {
    expect(databaseDirectory("orvelline.db")).toBeUndefined();
    expect(importsRootDirectory()).toBe("file:///documents/orvelline/imports");
  });

  it("copies a database with its log, and removes the old files only when asked", () => {
    // The "-shm" file isn't carried over, but the removal takes it along with the other old files.
    const old = { "/old/orvelline.db": "rows", "/old/orvelline.db-wal": "log", "/old/orvelline.db-shm": "" };
    const moved = { [PRIVATE_FILE]: "rows", [`${PRIVATE_FILE}-wal`]: "log" };
    const storage = setUp(old);
    expect(storage.databaseDirectory("orvelline.db")).toBe("/private/My Data");
    expect(storage.databaseDirectory("unmanaged.db")).toBeUndefined();
    expect(storage.files()).toEqual({ ...old, ...moved });
    storage.removeLegacyDocumentsCopies();
    expect(storage.files()).toEqual(moved);
  });

  it("stays on the old file when the copy comes out short", () => {
    const old = { "/old/orvelline.db": "rows" };
    // The copy claims a length of 1 where the source has 4, so the result isn't "private", and the
    // later removal must spare the old file.
    const storage = setUp(old, { size: (path) => (path.endsWith(".migrating") ? 1 : 4) });
    expect(storage.databaseDirectory("orvelline.db")).toBeUndefined();
    storage.removeLegacyDocumentsCopies();
    expect(storage.files()).toEqual(old);
  });

  it("moves the imports, or keeps the default when that fails", () => {
    const refuse = () => {
      throw new Error("read-only");
    };
    // The folder is a single entry of the map, so one rename moves it.
    expect(setUp({ "/old/imports": "" }).importsRootDirectory()).toBe("/private/imports");
    expect(setUp({ "/old/imports": "" }, { rename: refuse }).importsRootDirectory()).toBe(
      importsRootDirectory(),
    );
  });
});
