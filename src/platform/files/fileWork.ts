/*
 * Does the file work behind the addresses: listing, reading, comparing, writing, moving and
 * removing. Plain look-ups go through `handles`, while whatever makes, moves or drops an entry
 * goes through `entries`, which sees to the room for it. Content is written through a synchronous
 * handle, and the bytes written are reported to `room`. A failed write and a move onto an existing
 * file both rely on `remove`, which empties files before it drops them.
 */
import { createMD5 } from "hash-wasm";
import { fileUri } from "./addresses";
import { createEntries } from "./entries";
import type { DirectoryEntry, FileWork } from "./fileSystem";
import { createFileReader, type Handles, nullIfAbsent } from "./handles";
import type { Room } from "./room";
import { CHUNK_BYTES, emptyFile, forEachChunk, openSync, writeWhole } from "./syncFile";

/** Each look-up is a round trip to the browser's process, so several travel together. */
const LOOK_UPS_AT_ONCE = 32;

async function inBatches<Result>(uris: readonly string[], look: (uri: string) => Promise<Result>) {
  // Batches run one after another and `Promise.all` keeps their order, so each result has the
  // index of its address. 70 addresses go as 32, 32 and 6.
  const results: Result[] = [];
  for (let at = 0; at < uris.length; at += LOOK_UPS_AT_ONCE) {
    results.push(...(await Promise.all(uris.slice(at, at + LOOK_UPS_AT_ONCE).map(look))));
  }
  return results;
}

async function sameContent(one: Blob, other: Blob): Promise<boolean> {
  if (one.size !== other.size) return false;
  // Holds one chunk of each file at a time, and stops at the first difference.
  for (let at = 0; at < one.size; at += CHUNK_BYTES) {
    const chunkOf = async (blob: Blob) =>
      new Uint8Array(await blob.slice(at, at + CHUNK_BYTES).arrayBuffer());
    const [a, b] = await Promise.all([chunkOf(one), chunkOf(other)]);
    if (a.length !== b.length) return false;
    for (let index = 0; index < a.length; index++) if (a[index] !== b[index]) return false;
  }
  return true;
}

export function createFileWork(handles: Handles, room: Room): FileWork {
  const { read } = createFileReader(handles);
  const entries = createEntries(handles, room);

  async function list(uri: string): Promise<DirectoryEntry[]> {
    const entries: DirectoryEntry[] = [];
    try {
      for await (const { name, kind } of (await handles.directory(uri)).values())
        entries.push({ name, kind });
    } catch (error) {
      // A listing that broke off must not look like a whole one.
      if (entries.length > 0) throw error;
      // Missing or not a directory gives the empty list; any other error is thrown again here.
      nullIfAbsent(error);
    }
    return entries;
  }

  // Yields a directory before what lies in it. Each directory is listed to its end before its
  // first entry is yielded, so a caller may remove files while it iterates.
  async function* entriesBelow(uri: string): AsyncGenerator<[string, string]> {
    for (const { name, kind } of await list(uri)) {
      yield [fileUri(uri, name), kind];
      if (kind === "directory") yield* entriesBelow(fileUri(uri, name));
    }
  }

  async function remove(uri: string): Promise<void> {
    let freedBytes = 0;
    const emptyAt = async (fileUri: string) => {
      freedBytes += (await emptyFile(await handles.file(fileUri)).catch(nullIfAbsent)) ?? 0;
    };
    // The address is tried as a file first, then as a directory; if it is neither, there is
    // nothing to remove.
    if (await handles.file(uri).catch(nullIfAbsent)) await emptyAt(uri);
    else if (!(await handles.directory(uri).catch(nullIfAbsent))) return;
    // All are emptied before the first one goes, so that a full disk has room to note it.
    for await (const [entryUri, kind] of entriesBelow(uri)) if (kind === "file") await emptyAt(entryUri);
    // When nothing was freed, as with an empty directory, the 0 makes `entries.remove` prove the
    // room first.
    await entries.remove(uri, freedBytes).catch(nullIfAbsent);
  }

  async function writeFile(uri: string, content: Blob | Uint8Array, see?: (bytes: Uint8Array) => void) {
    const file = await openSync(await entries.file(uri));
    let size = 0;
    const append = (bytes: Uint8Array) => {
      writeWhole(file, bytes, size);
      // Raised only after the write, so `size` is where the next chunk starts, and after a failure
      // it counts the chunks that were written whole.
      size += bytes.length;
      see?.(bytes);
    };
    try {
      try {
        // Without this, content shorter than the old would leave the old tail behind it.
        file.truncate(0);
        if (content instanceof Blob) await forEachChunk(content, append);
        else append(content);
        file.flush();
        return file.getSize();
      } finally {
        // Must come before the `remove` in the outer catch, because an open synchronous handle
        // keeps the file locked.
        file.close();
        room.used(size);
      }
    } catch (error) {
      // The first failure is the one to report.
      await remove(uri).catch(() => {});
      throw error;
    }
  }

  return {
    list,
    remove,
    sizes: (uris) => inBatches(uris, async (uri) => (await read(uri))?.size ?? null),
    readTexts: (uris, maxBytes) =>
      inBatches(uris, async (uri) => {
        const file = await read(uri);
        // A file found to be absent only while its text is read also gives null; any other error
        // rejects the whole call.
        return file && file.size <= maxBytes ? file.text().catch(nullIfAbsent) : null;
      }),
    async sameBytes(uri, otherUri) {
      const [one, other] = await Promise.all([read(uri), read(otherUri)]);
      return one !== null && other !== null && sameContent(one, other);
    },
    makeDirectory: async (uri) => void (await entries.directory(uri)),
    async write(uri, content) {
      await writeFile(uri, typeof content === "string" ? new TextEncoder().encode(content) : content);
    },
    async copyWithDigest(source, uri) {
      const digest = await createMD5();
      const size = await writeFile(uri, source, (bytes) => digest.update(bytes));
      return { size, md5: digest.digest() };
    },
    async move(fromUri, toUri) {
      // Looked up first, so that a missing source rejects before the target is removed.
      const file = await handles.file(fromUri);
      if (await handles.file(toUri).catch(nullIfAbsent)) await remove(toUri);
      if (await entries.move(file, toUri)) await remove(fromUri);
    },
    async directoryBytes(uri, cap) {
      let bytes = 0;
      let visited = 0;
      try {
        for await (const [entryUri, kind] of entriesBelow(uri)) {
          // With a cap of 2, the third entry ends the loop uncounted. Directories use up the cap
          // too, though they add no bytes.
          if (++visited > cap) break;
          if (kind === "file") bytes += (await read(entryUri))?.size ?? 0;
        }
      } catch {
        // The sum so far is the best there is.
      }
      return bytes;
    },
    async removeOlderThan(uri, ageMs) {
      for await (const [entryUri, kind] of entriesBelow(uri)) {
        const file = kind === "file" ? await read(entryUri) : null;
        if (file && file.lastModified < Date.now() - ageMs) await remove(entryUri);
      }
    },
  };
}
