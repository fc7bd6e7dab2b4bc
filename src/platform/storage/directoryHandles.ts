import { indexedStore } from "./indexedStore";

export type DirectoryMode = "read" | "readwrite";

/** What the browsers with a folder picker have beyond the standard types. */
interface AskableHandle {
  queryPermission?(options: { mode: DirectoryMode }): Promise<PermissionState>;
  requestPermission?(options: { mode: DirectoryMode }): Promise<PermissionState>;
}

interface PickerOptions {
  /** The browser remembers the last place for each id. */
  id: string;
  mode: DirectoryMode;
  startIn?: "documents" | "pictures";
}

const host = globalThis as {
  showDirectoryPicker?(options: PickerOptions): Promise<FileSystemDirectoryHandle>;
};

const transact = indexedStore("orvelline-directories", "handles");

/** The folders that a person has chosen, by key. Only IndexedDB can keep a handle; a worker may read it too. */
export const keptDirectories = {
  async get(key: string): Promise<FileSystemDirectoryHandle | null> {
    return (await transact("readonly", (handles) => handles.get(key))) ?? null;
  },
  async put(key: string, handle: FileSystemDirectoryHandle): Promise<void> {
    await transact("readwrite", (handles) => handles.put(handle, key));
  },
  remove: (key: string): Promise<void> => transact("readwrite", (handles) => handles.delete(key)),
};

export const canPickDirectory = (): boolean => typeof host.showDirectoryPicker === "function";

/** Opens the folder picker; null when the person cancels. Call it inside the tap. */
export async function pickDirectory(options: PickerOptions): Promise<FileSystemDirectoryHandle | null> {
  try {
    return (await host.showDirectoryPicker?.(options)) ?? null;
  } catch (error) {
    if (error instanceof Error && error.name === "AbortError") return null;
    throw error;
  }
}

/** Asks nobody. A kept handle mostly answers "prompt" after a restart of the browser. */
export async function directoryPermission(
  handle: FileSystemDirectoryHandle,
  mode: DirectoryMode,
): Promise<PermissionState> {
  return (await (handle as AskableHandle).queryPermission?.({ mode })) ?? "granted";
}

/** Shows the browser's question if one is needed. Outside a tap the browser asks nothing, and it stays "prompt". */
export async function requestDirectoryPermission(
  handle: FileSystemDirectoryHandle,
  mode: DirectoryMode,
): Promise<PermissionState> {
  try {
    return (await (handle as AskableHandle).requestPermission?.({ mode })) ?? "granted";
  } catch (error) {
    if (error instanceof Error && error.name === "SecurityError") return "prompt";
    throw error;
  }
}
