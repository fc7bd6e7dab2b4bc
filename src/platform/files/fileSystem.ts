export interface DirectoryEntry {
  name: string;
  kind: "file" | "directory";
}

/** What the page may do by itself, as well as any worker. */
export interface FileReader {
  /** Null when there is no such file. The answer can't be read any more once the file changes. */
  read(uri: string): Promise<File | null>;
  exists(uri: string): Promise<boolean>;
}

/** Done in a worker: some browsers write files only there, and a long listing doesn't hold up the page. */
export interface FileWork {
  /** Nothing for a directory that is missing. */
  list(uri: string): Promise<DirectoryEntry[]>;
  /** Null for each file that is missing. */
  sizes(uris: readonly string[]): Promise<(number | null)[]>;
  /** Null for each file that is missing or larger than `maxBytes`. */
  readTexts(uris: readonly string[], maxBytes: number): Promise<(string | null)[]>;
  /** False when either file is missing. */
  sameBytes(uri: string, otherUri: string): Promise<boolean>;
  /** With its parents, and without an error when it exists. */
  makeDirectory(uri: string): Promise<void>;
  /** Makes the parents, replaces what was there and flushes. A failure leaves no file. */
  write(uri: string, content: Blob | Uint8Array | string): Promise<void>;
  /** Writes like `write`, and digests the bytes on their way. */
  copyWithDigest(source: Blob, uri: string): Promise<{ size: number; md5: string }>;
  /**
   * Small files only: not every browser moves a directory, and some have to copy. Replaces what was there. If it is cut
   * off, the new file is missing, empty or whole.
   */
  move(fromUri: string, toUri: string): Promise<void>;
  /** A file, or a directory with all in it. What is gone already is no error. */
  remove(uri: string): Promise<void>;
  /** Sums the files among the first `cap` entries. Never rejects. */
  directoryBytes(uri: string, cap: number): Promise<number>;
  /** Removes the files below a directory that were last written longer ago than that. */
  removeOlderThan(uri: string, ageMs: number): Promise<void>;
}

/** Locks that the page and all its workers share, and that end with whoever holds them. */
export interface FileLocks {
  withLock<Result>(name: string, work: () => Promise<Result>): Promise<Result>;
  /** Leaves the work undone and answers nothing when the lock is held. */
  withLockIfFree<Result>(name: string, work: () => Promise<Result>): Promise<Result | undefined>;
}

/** The app's private files by their addresses: `fileSystem` on the page, `privateFiles` in a worker. */
export type FileSystem = FileReader & FileWork & FileLocks;
