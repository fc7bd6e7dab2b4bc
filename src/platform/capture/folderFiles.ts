export interface FolderFile {
  /** The names from the folder down to the file, joined by "/". */
  path: string;
  name: string;
  size: number;
  modifiedAt: number;
}

/** A person may choose a whole disk. */
const MAX_DEPTH = 4;
const FILES_AT_ONCE = 64;

type Found = [path: string, handle: FileSystemFileHandle];

async function describe([path, handle]: Found): Promise<FolderFile[]> {
  try {
    const { size, lastModified } = await handle.getFile();
    return [{ path, name: handle.name, size, modifiedAt: lastModified }];
  } catch {
    // Gone since it was listed, or not readable: there is nothing to offer.
    return [];
  }
}

/**
 * The files in a folder and its subfolders whose name is wanted, newest first. Hidden ones are left out. Without a
 * limit, because only their dates tell which are the newest. It ends early, with a part of them, once `goesOn` says no.
 */
export async function listFolderFiles(
  folder: FileSystemDirectoryHandle,
  isWanted: (name: string) => boolean,
  goesOn: () => boolean,
): Promise<FolderFile[]> {
  const files: FolderFile[] = [];
  const folders = [{ handle: folder, prefix: "", depth: 0 }];
  let found: Found[] = [];

  /** Between two looks at the folder, because the browser pays for every handle that is held. */
  async function describeFound() {
    const batch = found;
    found = [];
    files.push(...(await Promise.all(batch.map(describe))).flat());
  }

  async function read({ handle, prefix, depth }: (typeof folders)[number]) {
    for await (const [name, entry] of handle.entries()) {
      if (!goesOn()) return;
      if (name.startsWith(".")) continue;
      if (entry.kind === "file" && isWanted(name)) found.push([prefix + name, entry]);
      if (entry.kind === "directory" && depth < MAX_DEPTH) {
        folders.push({ handle: entry, prefix: `${prefix}${name}/`, depth: depth + 1 });
      }
      if (found.length === FILES_AT_ONCE) await describeFound();
    }
  }
  for (const next of folders) {
    // One subfolder that can't be read must not hide the rest.
    await read(next).catch((error) => (next.depth === 0 ? Promise.reject(error) : undefined));
  }
  await describeFound();
  return files.sort((a, b) => b.modifiedAt - a.modifiedAt || (a.path < b.path ? 1 : -1));
}

/** Rejects when the file is gone. */
export async function readFolderFile(folder: FileSystemDirectoryHandle, path: string): Promise<File> {
  const names = path.split("/");
  let parent = folder;
  for (const name of names.slice(0, -1)) parent = await parent.getDirectoryHandle(name);
  return (await parent.getFileHandle(names.at(-1) ?? "")).getFile();
}

interface FolderObserver {
  observe(folder: FileSystemDirectoryHandle, options: { recursive: boolean }): Promise<void>;
  disconnect(): void;
}

/** Calls the listener for changes inside the folder, where the browser can watch one. Returns a function that stops it. */
export function watchFolder(
  folder: Promise<FileSystemDirectoryHandle | null>,
  listener: () => void,
): () => void {
  const { FileSystemObserver } = globalThis as {
    FileSystemObserver?: new (listener: () => void) => FolderObserver;
  };
  let ended = false;
  const observer = FileSystemObserver && new FileSystemObserver(() => ended || listener());
  folder
    .then((found) => (found && !ended ? observer?.observe(found, { recursive: true }) : undefined))
    // Then no change is reported, as in a browser that can't watch.
    .catch(() => {});
  return () => {
    ended = true;
    observer?.disconnect();
  };
}
