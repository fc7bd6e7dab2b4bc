/** The worker's half of `files`: only a worker may write private files in every browser. */

interface SyncFile {
  getSize(): number;
  truncate(size: number): void;
  write(bytes: Uint8Array, options: { at: number }): number;
  close(): void;
}

async function directory(): Promise<FileSystemDirectoryHandle> {
  const root = await navigator.storage.getDirectory();
  return root.getDirectoryHandle("documents", { create: true });
}

async function writeNow(name: string, text: string, mode: "append" | "replace"): Promise<number> {
  const handle = await (await directory()).getFileHandle(name, { create: true });
  const file = await (
    handle as unknown as { createSyncAccessHandle(): Promise<SyncFile> }
  ).createSyncAccessHandle();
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
