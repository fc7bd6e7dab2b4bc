import { nameOf } from "@/lib/errors";
import { assertSafePath, type FolderAdapter, readingFrom } from "./folderAdapter";

/** Null for an entry that isn't there, is of the other kind, or has a name that the browser won't touch. */
export function unlessMissing<Found>(lookUp: Promise<Found>): Promise<Found | null> {
  return lookUp.catch((error: unknown) => {
    const name = nameOf(error);
    if (["NotFoundError", "TypeMismatchError", "TypeError"].includes(name)) return null;
    throw error;
  });
}

async function namesIn(directory: FileSystemDirectoryHandle | null): Promise<string[]> {
  const names: string[] = [];
  for await (const name of directory?.keys() ?? []) names.push(name);
  return names;
}

/** Finds each name by itself before its other forms, since some disks hold two of them side by side. */
function byForm(names: string[]): Map<string, string> {
  const composed = names.map((name) => [name.normalize(), name] as const);
  return new Map([...composed, ...names.map((name) => [name, name] as const)]);
}

/** A real directory. It remembers what it has found there, so each job makes a new one. */
export function createDeviceFolderAdapter(root: FileSystemDirectoryHandle): FolderAdapter {
  const known = new Map([["", root]]);
  const listings = new Map<string, Promise<Map<string, string>>>();

  /** The last segment as its directory lists it: other disks take accented letters apart, or join them. */
  async function listedName(parent: FileSystemDirectoryHandle, segments: string[]): Promise<string> {
    const name = segments.at(-1) as string;
    if (name.normalize("NFD") === name.normalize()) return name;
    const place = segments.slice(0, -1).join("/");
    const listing = listings.get(place) ?? namesIn(parent).then(byForm);
    listings.set(place, listing);
    const listed = await listing;
    return listed.get(name) ?? listed.get(name.normalize()) ?? name;
  }

  async function directoryAt(segments: string[], create = false): Promise<FileSystemDirectoryHandle> {
    const path = segments.join("/");
    const directory =
      known.get(path) ??
      (await (
        await directoryAt(segments.slice(0, -1), create)
      ).getDirectoryHandle(segments.at(-1) as string, { create }));
    known.set(path, directory);
    return directory;
  }

  async function fileAt(segments: string[], create = false): Promise<FileSystemFileHandle> {
    const parent = await directoryAt(segments.slice(0, -1), create);
    return parent.getFileHandle(await listedName(parent, segments), { create });
  }

  /** The browser writes beside the file, and puts the result in its place on closing. */
  async function write(path: string, content: Blob | string): Promise<FileSystemFileHandle> {
    const file = await fileAt(assertSafePath(path), true);
    const stream = await file.createWritable();
    try {
      await stream.write(content);
      await stream.close();
    } catch (error) {
      // A stream that has failed is ended already.
      await stream.abort().catch(() => {});
      // A new file would stay behind empty. No later save knows it for ours, and its name may be a title.
      const left = await file.getFile().catch(() => null);
      if (left?.size === 0) await remove(path).catch(() => {});
      throw error;
    }
    return file;
  }

  async function remove(path: string): Promise<void> {
    const segments = assertSafePath(path);
    const removeFrom = async (parent: FileSystemDirectoryHandle) =>
      parent.removeEntry(await listedName(parent, segments));
    await unlessMissing(directoryAt(segments.slice(0, -1)).then(removeFrom));
    known.delete(path);
  }

  return {
    ...readingFrom(async (segments) => {
      const file = await unlessMissing(fileAt(segments).then((handle) => handle.getFile()));
      return file && { size: file.size, open: async () => file };
    }),
    writeText: async (path, text) => void (await write(path, text)),
    async copyIn(content, path) {
      const { size } = await (await write(path, content)).getFile();
      if (size !== content.size) throw new Error(`copy incomplete (${size} of ${content.size} bytes)`);
    },
    async list(path) {
      return namesIn(await unlessMissing(directoryAt(assertSafePath(path))));
    },
    remove,
  };
}
