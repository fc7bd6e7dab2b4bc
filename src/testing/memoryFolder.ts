/*
 * Keeps a folder's files in a map and offers adapters over it, so several adapters opened on one
 * folder see the same texts. The hook given to `open` runs before the steps of an operation, and
 * `failureAt` can supply the throw that cuts one off there.
 */
import {
  assertSafePath,
  type FolderAdapter,
  namesInside,
  readingFrom,
} from "@/storage/folderCopy/adapters/folderAdapter";

export type MemoryFolder = ReturnType<typeof createMemoryFolder>;

/** A folder of texts by their paths, which fails the way a real one does. */
export function createMemoryFolder(initial: Iterable<[string, string]> = [], { ignoresCase = false } = {}) {
  const files = new Map(initial);
  // With `ignoresCase`, a write to "A.txt" lands on an existing "a.txt" and keeps that spelling.
  const stored = (path: string) =>
    (ignoresCase && [...files.keys()].find((key) => key.toLowerCase() === path.toLowerCase())) || path;
  const holdsFiles = (path: string) => namesInside(files.keys(), path).length > 0;

  /** `beforeOperation` comes before each one, and may throw. */
  function open(beforeOperation: (operation: string, path: string) => void = () => {}): FolderAdapter {
    async function writeText(given: string, text: string) {
      const path = stored(assertSafePath(given).join("/"));
      if (holdsFiles(path)) throw new Error("is a directory");
      beforeOperation("open", path);
      // A throw at the "write" step leaves this state behind: the old text, or an empty new file,
      // beside a swap file with the first 20 characters.
      files.set(path, files.get(path) ?? "").set(`${path}.crswap`, text.slice(0, 20));
      beforeOperation("write", path);
      files.set(path, text).delete(`${path}.crswap`);
    }
    return {
      ...readingFrom(async (segments) => {
        beforeOperation("read", segments.join("/"));
        const text = files.get(stored(segments.join("/")));
        const blob = new Blob([text ?? ""]);
        return text === undefined ? null : { size: blob.size, open: async () => blob };
      }),
      writeText,
      copyIn: async (content, path) => writeText(path, await content.text()),
      async list(path) {
        beforeOperation("list", path);
        return namesInside(files.keys(), path);
      },
      async remove(path) {
        beforeOperation("remove", path);
        if (holdsFiles(path)) throw new Error("directory not empty");
        files.delete(stored(path));
      },
    };
  }

  return {
    files,
    open,
    pathOf: (part: string) => [...files.keys()].find((path) => path.includes(part)) ?? "",
  };
}

/** Fails the operation with this number; with `andAllLater` as a process does that is killed there. */
export function failureAt(number: number, andAllLater: boolean) {
  let count = 0;
  return {
    hasStruck: () => count > number,
    strike() {
      // Counts from 0: with number 2 the third call throws, and `hasStruck` is true from then on.
      const now = count++;
      if (now === number || (andAllLater && now > number)) throw new Error("cut off");
    },
  };
}
