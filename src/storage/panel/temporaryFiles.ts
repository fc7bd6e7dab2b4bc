import { CACHE_URI, fileUri } from "@/platform/files/addresses";
import { fileSystem } from "@/platform/files/pageFiles";

/** Whoever writes into one of these makes it again, so they can go at any time. */
const TEMPORARY_FOLDERS = ["pasted-images", "conversation-exports", "document-exports"].map((name) =>
  fileUri(CACHE_URI, name),
);
const MAX_WALK_ENTRIES = 4000;

// Each asks first whether there is anything, so that nothing starts the file worker in vain.

const bytesUnder = async (uri: string): Promise<number> =>
  (await fileSystem.exists(uri)) ? fileSystem.directoryBytes(uri, MAX_WALK_ENTRIES) : 0;

/** All of the cache directory, also what must stay for a while. */
export const temporaryBytes = () => bytesUnder(CACHE_URI);

export async function temporaryFolderBytes(): Promise<number> {
  const sizes = await Promise.all(TEMPORARY_FOLDERS.map(bytesUnder));
  return sizes.reduce((sum, size) => sum + size, 0);
}

export async function clearTemporaryFolders(): Promise<void> {
  for (const uri of TEMPORARY_FOLDERS) if (await fileSystem.exists(uri)) await fileSystem.remove(uri);
}
