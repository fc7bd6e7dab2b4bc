import { nameOf } from "@/lib/errors";
import { FILES_STUCK, noRoom } from "../storage/fullDisk";

/** A file that one worker has open for synchronous work. It takes one such handle at a time. */
export interface SyncFile {
  getSize(): number;
  truncate(size: number): void;
  read(bytes: Uint8Array, options: { at: number }): number;
  write(bytes: Uint8Array, options: { at: number }): number;
  flush(): void;
  close(): void;
}

export const CHUNK_BYTES = 1024 * 1024;

/** What waiting calls belong to. */
const awaited = new Set<readonly [object]>();

/**
 * Chromium collects a file's handle or a stream that nothing but its own waiting call refers to, and then never
 * answers that call. So it is kept here until the work is done.
 */
async function keepDuring<Result>(object: object, work: () => Promise<Result>): Promise<Result> {
  const entry = [object] as const;
  awaited.add(entry);
  try {
    return await work();
  } finally {
    awaited.delete(entry);
  }
}

type OpenSync = (this: object) => Promise<SyncFile>;

const openable = (handle: FileSystemFileHandle) => handle as unknown as { createSyncAccessHandle: OpenSync };

/**
 * Firefox notes each opened file. When the disk has no room for that, it says that the file isn't there, although it
 * can read it. When files that were open can't be noted as closed, it fails to open any until it has been restarted.
 */
async function explainRefusal(handle: FileSystemFileHandle, error: unknown): Promise<unknown> {
  const name = { NotFoundError: "QuotaExceededError", UnknownError: FILES_STUCK }[nameOf(error)];
  const isReadable = () => handle.getFile().then(Boolean, () => false);
  if (!name || !(await isReadable())) return error;
  return Object.assign(new DOMException("the browser refuses to open a file that it can read", name), {
    cause: error,
  });
}

const openWith = (handle: FileSystemFileHandle, open: OpenSync): Promise<SyncFile> =>
  keepDuring(handle, async () => {
    try {
      return await open.call(handle);
    } catch (error) {
      throw await explainRefusal(handle, error);
    }
  });

export const openSync = (handle: FileSystemFileHandle): Promise<SyncFile> =>
  openWith(handle, openable(handle).createSyncAccessHandle);

/** The same for the files that a library opens in this worker. */
export function keepHandlesOfLibraries(): void {
  const prototype = openable(FileSystemFileHandle.prototype);
  const open = prototype.createSyncAccessHandle;
  prototype.createSyncAccessHandle = function () {
    return openWith(this as FileSystemFileHandle, open);
  };
}

const RELEASE_RETRY_MS = 50;
const RELEASE_RETRIES = 100;
/** By then a refusal that lasts is looked into. */
const DOUBTED_AT_RETRY = 10;

/** WebKit has the second name for a file that another worker holds. */
const isStillHeld = (error: unknown) =>
  ["NoModificationAllowedError", "InvalidStateError"].includes(nameOf(error));

/**
 * Chromium notes private files in a database of its own. When it can't open that, because the disk is full, it names the
 * refusal as WebKit does a held file, and lists no files either.
 */
async function canListFiles(): Promise<boolean> {
  try {
    const root = await navigator.storage.getDirectory();
    await root.values().next();
    return true;
  } catch (error) {
    return nameOf(error) !== "InvalidStateError";
  }
}

/** Repeats the work while a file is held: the browser frees those of a worker that has ended a little later. */
export async function whenReleased<Result>(work: () => Promise<Result>): Promise<Result> {
  for (let retries = 0; ; retries++) {
    try {
      return await work();
    } catch (error) {
      if (!isStillHeld(error) || retries === RELEASE_RETRIES) throw error;
      if (retries === DOUBTED_AT_RETRY && !(await canListFiles())) throw noRoom(error);
      await new Promise((resolve) => setTimeout(resolve, RELEASE_RETRY_MS));
    }
  }
}

/** Some browsers report a full disk only by a smaller count of written bytes. */
export function writeWhole(file: SyncFile, bytes: Uint8Array, at: number): void {
  if (file.write(bytes, { at }) !== bytes.length) throw noRoom();
}

/**
 * Comes before every removal and replacement. Chromium miscounts a file that was written through a sync
 * handle and goes with bytes in it: after a restart the usage reads 4 GB, and writes fail under a quota.
 * Answers how many bytes there were.
 */
export async function emptyFile(handle: FileSystemFileHandle): Promise<number> {
  const file = await openSync(handle);
  try {
    const size = file.getSize();
    file.truncate(0);
    return size;
  } finally {
    file.close();
  }
}

function readerIntoOwnBuffer(blob: Blob): ReadableStreamBYOBReader | null {
  try {
    return blob.stream().getReader({ mode: "byob" });
  } catch {
    // WebKit's streams aren't byte streams.
    return null;
  }
}

/** Hands over the bytes piece by piece. A piece is valid only during its call: the buffer is used again. */
export async function forEachChunk(blob: Blob, take: (bytes: Uint8Array) => void): Promise<void> {
  const reader = blob.size > CHUNK_BYTES ? readerIntoOwnBuffer(blob) : null;
  if (!reader) {
    for (let at = 0; at < blob.size; at += CHUNK_BYTES) {
      take(new Uint8Array(await blob.slice(at, at + CHUNK_BYTES).arrayBuffer()));
    }
    return;
  }
  await keepDuring(reader, async () => {
    try {
      let piece = await reader.read(new Uint8Array(CHUNK_BYTES));
      while (!piece.done) {
        take(piece.value);
        piece = await reader.read(new Uint8Array(piece.value.buffer));
      }
    } finally {
      // A stream that failed has thrown above.
      reader.cancel().catch(() => {});
    }
  });
}
