import { DOCUMENTS_URI } from "../files/addresses";
import {
  type FileOperations,
  type MoveResult,
  migrateDatabaseFiles,
  pathIn,
  relocateDirectory,
  removeLegacyDatabaseFiles,
} from "./fileMove";

export const DEFAULT_DATABASE_NAME = "orvelline.db";
export const KEY_VALUE_FILE_NAME = "orvelline-storage.db";

/** Where files used to lie and where they belong, on a platform that has both. */
export interface StorageLayout {
  legacySqlite: string;
  privateSqlite: string;
  legacyImports: string;
  privateRoot: string;
}

export function createStorageDirectories(move: { layout: StorageLayout; ops: FileOperations } | null) {
  const results = new Map<string, MoveResult>();

  /** Moves the managed files, at most once. */
  function ensurePrivateStorage(): void {
    if (!move || results.size > 0) return;
    for (const name of [DEFAULT_DATABASE_NAME, KEY_VALUE_FILE_NAME]) {
      results.set(
        name,
        migrateDatabaseFiles(move.ops, move.layout.legacySqlite, move.layout.privateSqlite, name),
      );
    }
  }

  return {
    ensurePrivateStorage,
    /** The directory in which to open the file; nothing means the default one. */
    databaseDirectory(name: string): string | undefined {
      ensurePrivateStorage();
      if (!move || results.get(name) !== "private") return undefined;
      return decodeURIComponent(move.layout.privateSqlite.replace(/^file:\/\//, "")).replace(/\/+$/, "");
    },
    importsRootDirectory(): string {
      if (move) {
        const { legacyImports, privateRoot } = move.layout;
        const imports = pathIn(privateRoot, "imports");
        if (relocateDirectory(move.ops, legacyImports, imports, privateRoot)) return imports;
      }
      return `${DOCUMENTS_URI}/orvelline/imports`;
    },
    removeLegacyDocumentsCopies(): void {
      if (!move) return;
      ensurePrivateStorage();
      for (const [name, result] of results) {
        if (result === "private")
          removeLegacyDatabaseFiles(move.ops, move.layout.legacySqlite, move.layout.privateSqlite, name);
      }
    },
  };
}

// A browser's private files have always lain in one place: there is no layout to move from.
export const { ensurePrivateStorage, databaseDirectory, importsRootDirectory, removeLegacyDocumentsCopies } =
  createStorageDirectories(null);
