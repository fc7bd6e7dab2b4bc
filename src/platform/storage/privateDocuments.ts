/** The worker's half of `files`: only a worker may write private files in every browser. */

import { openSync, type SyncFile } from "../files/syncFile";

async function directory(): Promise<FileSystemDirectoryHandle> {
  const root = await navigator.storage.getDirectory();
  return root.getDirectoryHandle("documents", { create: true });
}

/** Opens a document for synchronous work, creating it when it is missing. */
export async function openSyncFile(name: string): Promise<SyncFile> {
  return openSync(await (await directory()).getFileHandle(name, { create: true }));
}

async function writeNow(name: string, text: string, mode: "append" | "replace"): Promise<number> {
  const file = await openSyncFile(name);
  try {
    if (mode === "replace") file.truncate(0);
    file.write(new TextEncoder().encode(text), { at: file.getSize() });
    return file.getSize();
  } finally {
    file.close();
  }
}

// A file takes one handle at a time, so writes stand in line.
let lastWrite: Promise<unknown> = Promise.resolve();

export const privateDocuments = {
  async sizes(): Promise<Map<string, number>> {
    const sizes = new Map<string, number>();
    for await (const entry of (await directory()).values()) {
      if (entry.kind === "file") sizes.set(entry.name, (await entry.getFile()).size);
    }
    return sizes;
  },
  /** Answers the file's new size. */
  write(name: string, text: string, mode: "append" | "replace"): Promise<number> {
    const written = lastWrite.then(() => writeNow(name, text, mode));
    lastWrite = written.catch(() => {});
    return written;
  },
};
