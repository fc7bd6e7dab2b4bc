import { CACHE_URI, fileUri } from "@/platform/files/addresses";
import { fileSystem } from "@/platform/files/pageFiles";
import { removeOldZips } from "../folderCopy/zipFiles";

/** Whoever writes into one of these makes it again, so they can go at any time. */
export const TEMPORARY_FOLDERS = ["pasted-images", "conversation-exports", "document-exports"];

const FOLDER_URIS = TEMPORARY_FOLDERS.map((name) => fileUri(CACHE_URI, name));
const MAX_WALK_ENTRIES = 4000;

// Each asks first whether there is anything, so that nothing starts the file worker in vain.

async function bytesUnder(uri: string, skip?: readonly string[]): Promise<number> {
  return (await fileSystem.exists(uri)) ? fileSystem.directoryBytes(uri, { skip, cap: MAX_WALK_ENTRIES }) : 0;
}

/** All of the cache directory but the folders named in `skip`. */
export const temporaryBytes = (skip?: readonly string[]) => bytesUnder(CACHE_URI, skip);

export async function temporaryFolderBytes(): Promise<number> {
  const sizes = await Promise.all(FOLDER_URIS.map((uri) => bytesUnder(uri)));
  return sizes.reduce((sum, size) => sum + size, 0);
}

export async function clearTemporaryFolders(): Promise<void> {
  for (const uri of FOLDER_URIS) if (await fileSystem.exists(uri)) await fileSystem.remove(uri);
  await removeOldZips(fileSystem);
}
