/** The files of a copy, wherever they lie. Paths start at its root and are divided by "/". */
export interface FolderAdapter {
  /** Null when the path names no file. */
  readText(path: string): Promise<string | null>;
  /** Makes the parents. Cut short, it leaves an existing file as it was and a new one empty. */
  writeText(path: string, text: string): Promise<void>;
  /** The names in a directory; none when it is missing. */
  list(path: string): Promise<string[]>;
  /** In bytes; null when the path names no file. */
  size(path: string): Promise<number | null>;
  /** A file or an empty directory, never a tree: a mistake here must not cost a person's files. */
  remove(path: string): Promise<void>;
  /** Writes like `writeText`. */
  copyIn(content: Blob, path: string): Promise<void>;
  /** Fails when the file is missing. */
  copyOut(path: string): Promise<Blob>;
  /** How many files may be copied out side by side, where each comes whole into the memory. */
  copiesAtOnce?: number;
  /** Whether a file's bytes have changed since it was written; absent where that can't be known. */
  isDamaged?(path: string): Promise<boolean>;
}

/** How many folders may stand above the root of a copy that somebody has packed anew or unpacked. */
export const MAX_ROOT_DEPTH = 2;

/** About the longest text that a browser can hold. */
const MAX_TEXT_BYTES = 500_000_000;

/** The path's segments. Fails for one that could leave the root or holds a reserved character. */
export function assertSafePath(path: string): string[] {
  const segments = path.split("/");
  if (segments.some((name) => /^\.{0,2}$|[\\:*?"<>|\0]/.test(name))) throw new Error("unsafe path");
  return segments;
}

/** For the names that a listing brings: a person's own may be such that no adapter takes them. */
export function isSafePath(path: string): boolean {
  try {
    return assertSafePath(path).length > 0;
  } catch {
    return false;
  }
}

interface ListedFile {
  size: number;
  open(): Promise<Blob>;
}

/** The three reading operations, from a look-up that answers null for a missing file. */
export function readingFrom(find: (segments: string[]) => Promise<ListedFile | null>) {
  return {
    size: async (path: string) => (await find(assertSafePath(path)))?.size ?? null,
    async readText(path: string): Promise<string | null> {
      const file = await find(assertSafePath(path));
      if (file && file.size > MAX_TEXT_BYTES) throw new Error("file too large");
      return file && (await file.open()).text();
    },
    async copyOut(path: string): Promise<Blob> {
      const file = await find(assertSafePath(path));
      if (!file) throw new Error("missing folder file");
      return file.open();
    },
  };
}

/** The names directly inside a directory, for a store that knows only whole paths. */
export function namesInside(paths: Iterable<string>, directory: string): string[] {
  const prefix = `${assertSafePath(directory).join("/")}/`;
  const inside = [...paths].filter((path) => path.startsWith(prefix));
  return [...new Set(inside.map((path) => path.slice(prefix.length).split("/")[0] as string))];
}
