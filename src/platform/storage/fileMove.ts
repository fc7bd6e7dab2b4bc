/** What moving files between directories needs of a file system. */
export interface FileOperations {
  exists(path: string): boolean;
  /** 0 when it can't be read. */
  size(path: string): number;
  /** With its parents, and without an error when it exists. */
  makeDirectory(path: string): void;
  copy(from: string, to: string): void;
  rename(from: string, to: string): void;
  remove(path: string): void;
}

export type MoveResult = "private" | "legacy";

export function pathIn(directory: string, name: string): string {
  return `${directory.replace(/\/+$/, "")}/${name}`;
}

function succeeds(work: () => void): boolean {
  try {
    work();
    return true;
  } catch {
    return false;
  }
}

/** The target appears only as a whole copy. */
function copyWhole(ops: FileOperations, from: string, to: string, failure: string): void {
  const copy = `${to}.migrating`;
  ops.copy(from, copy);
  if (ops.size(copy) !== ops.size(from)) throw new Error(failure);
  ops.rename(copy, to);
}

/** Copies a database into the private directory and answers where it is to be opened. The old files stay. */
export function migrateDatabaseFiles(
  ops: FileOperations,
  oldDirectory: string,
  privateDirectory: string,
  name: string,
): MoveResult {
  const from = pathIn(oldDirectory, name);
  const to = pathIn(privateDirectory, name);
  const moved = succeeds(() => {
    if (ops.exists(to) || !ops.exists(from)) return;
    ops.makeDirectory(privateDirectory);
    // The log goes first: once the database is there, the move counts as done.
    if (ops.exists(`${from}-wal`)) copyWhole(ops, `${from}-wal`, `${to}-wal`, "wal_copy_size");
    else if (ops.exists(`${to}-wal`)) ops.remove(`${to}-wal`);
    copyWhole(ops, from, to, "db_copy_size");
  });
  if (moved) return "private";
  succeeds(() => ops.remove(`${to}.migrating`));
  return "legacy";
}

/** Removes the old copies of a database, but only once the private one exists. */
export function removeLegacyDatabaseFiles(
  ops: FileOperations,
  oldDirectory: string,
  privateDirectory: string,
  name: string,
): boolean {
  try {
    if (!ops.exists(pathIn(privateDirectory, name))) return false;
    for (const suffix of ["", "-wal", "-shm"]) {
      const path = pathIn(oldDirectory, name + suffix);
      if (ops.exists(path)) ops.remove(path);
    }
    return true;
  } catch {
    return false;
  }
}

/** True when the directory is in place or there was nothing to move. */
export function relocateDirectory(ops: FileOperations, from: string, to: string, parent: string): boolean {
  return succeeds(() => {
    if (ops.exists(to) || !ops.exists(from)) return;
    ops.makeDirectory(parent);
    ops.rename(from, to);
  });
}
