import { createDeviceFolderAdapter, unlessMissing } from "./adapters/deviceFolder";
import { type FolderAdapter, MAX_ROOT_DEPTH } from "./adapters/folderAdapter";
import { foldersOfZip } from "./adapters/zipFolder";
import { readManifest } from "./files/layout";
import { isRoot } from "./files/ownership";

const ROOT_NAME = "Orvelline";

/** Nobody should wait for a walk through a folder of many thousands. */
const MAX_FOLDERS = 500;

/** The newest of several dated copies first, and the one that the app saves to before all. */
async function foldersInside(folder: FileSystemDirectoryHandle): Promise<FileSystemDirectoryHandle[]> {
  const inside: FileSystemDirectoryHandle[] = [];
  for await (const entry of folder.values()) {
    if (entry.kind === "directory" && !entry.name.startsWith(".")) inside.push(entry);
  }
  const isOurs = ({ name }: FileSystemDirectoryHandle) => Number(name === ROOT_NAME);
  return inside.sort((a, b) => isOurs(b) - isOurs(a) || (a.name < b.name ? 1 : -1));
}

/** The first copy among a folder and those below it, level by level. One without a message counts only if it is alone. */
async function findCopy(
  picked: FileSystemDirectoryHandle,
  maxDepth: number,
): Promise<FileSystemDirectoryHandle | null> {
  const places = [{ folder: picked, depth: 0 }];
  let blank: FileSystemDirectoryHandle | null = null;
  for (const { folder, depth } of places) {
    const copy = createDeviceFolderAdapter(folder);
    if (await isRoot(copy)) {
      // A new device may have made it before the right folder was picked, or put into it.
      if ((await readManifest(copy))?.counts?.messages !== 0) return folder;
      blank ??= folder;
    }
    if (depth === maxDepth || places.length === MAX_FOLDERS) continue;
    // One that can't be read holds nothing to restore.
    const inside = await foldersInside(folder).catch(() => []);
    const below = inside.map((each) => ({ folder: each, depth: depth + 1 }));
    places.push(...below.slice(0, MAX_FOLDERS - places.length));
  }
  return blank;
}

/**
 * The picked directory itself when it holds a copy or has our name, else the one of our name inside it. With
 * `search` a copy that lies deeper comes first, as in a zip.
 */
export async function resolveRoot(
  picked: FileSystemDirectoryHandle,
  { search, create }: { search: boolean; create: boolean },
): Promise<FileSystemDirectoryHandle | null> {
  const found = await findCopy(picked, search ? MAX_ROOT_DEPTH : 0);
  if (found || picked.name === ROOT_NAME) return found ?? picked;
  const inside = picked.getDirectoryHandle(ROOT_NAME, { create });
  return create ? inside : unlessMissing(inside);
}

export async function rootOfZip(zip: Blob): Promise<FolderAdapter | null> {
  for (const folder of await foldersOfZip(zip)) if (await isRoot(folder)) return folder;
  return null;
}
