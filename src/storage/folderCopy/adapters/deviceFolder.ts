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

/** A real directory. It remembers the directories that it has found, so each job makes a new one. */
export function createDeviceFolderAdapter(root: FileSystemDirectoryHandle): FolderAdapter {
  const known = new Map([["", root]]);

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
    return parent.getFileHandle(segments.at(-1) as string, { create });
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
    const name = segments.pop() as string;
    await unlessMissing(directoryAt(segments).then((parent) => parent.removeEntry(name)));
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
      const directory = await unlessMissing(directoryAt(assertSafePath(path)));
      const names: string[] = [];
      for await (const name of directory?.keys() ?? []) names.push(name);
      return names;
    },
    remove,
  };
}
