import { liveRows, type PortableSnapshot, parseSnapshot, SnapshotInvalidError } from "@/database/portable";
import type { FolderAdapter } from "../adapters/folderAdapter";

/** Null for a file that is missing, empty or torn. Fails for the state of a newer version of the app. */
export async function readState(
  folder: FolderAdapter,
  path: string,
): Promise<{ text: string; snapshot: PortableSnapshot } | null> {
  const text = await folder.readText(path);
  try {
    return text ? { text, snapshot: parseSnapshot(text) } : null;
  } catch (error) {
    if (error instanceof SnapshotInvalidError) return null;
    throw error;
  }
}

export const holdsMessages = ({ tables }: PortableSnapshot): boolean => liveRows(tables).messages.length > 0;
