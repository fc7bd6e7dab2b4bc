import {
  BlobReader,
  type FileEntry,
  Uint8ArrayReader,
  ZipReader,
  ZipWriter,
} from "@zip.js/zip.js/lib/zip-core-native.js";
import { crc32 } from "hash-wasm";
import {
  assertSafePath,
  type FolderAdapter,
  MAX_ROOT_DEPTH,
  namesInside,
  readingFrom,
} from "./folderAdapter";

const refuseWriting = () => Promise.reject(new Error("a picked zip is only read"));

/** The size that an entry lists has been checked by then; a zip that lies about it gets no further. */
async function unpack(entry: FileEntry, take: (chunk: Uint8Array) => void): Promise<void> {
  let size = 0;
  const write = (chunk: Uint8Array) => {
    size += chunk.length;
    if (size > entry.uncompressedSize) throw new Error("zip entry larger than listed");
    take(chunk);
  };
  await entry.getData(new WritableStream({ write }));
  if (size !== entry.uncompressedSize) throw new Error("zip entry smaller than listed");
}

async function open(entry: FileEntry): Promise<Blob> {
  const chunks: Uint8Array<ArrayBuffer>[] = [];
  await unpack(entry, (chunk) => chunks.push(chunk.slice()));
  return new Blob(chunks);
}

/** The places in a zip where a copy may have its root: its top first, then the folders below it. */
export async function foldersOfZip(zip: Blob): Promise<FolderAdapter[]> {
  const options = { useWebWorkers: false, checkCrc32: true, strictness: "strict" } as const;
  const entries = new Map<string, FileEntry>();
  const tops = new Set([""]);
  for (const entry of await new ZipReader(new BlobReader(zip), options).getEntries()) {
    if (entry.directory) continue;
    // Some systems take accented letters apart when they pack a folder, and some packers divide paths by "\".
    const path = entry.filename.replaceAll("\\", "/").normalize();
    entries.set(path, entry);
    const above = path.split("/").slice(0, -1);
    for (let depth = 1; depth <= Math.min(above.length, MAX_ROOT_DEPTH); depth++) {
      tops.add(`${above.slice(0, depth).join("/")}/`);
    }
  }
  const at = (path: string) => entries.get(path.normalize());

  function readingBelow(top: string) {
    const reading = readingFrom(async (segments) => {
      const entry = at(top + segments.join("/"));
      return entry ? { size: entry.uncompressedSize, open: () => open(entry) } : null;
    });
    const isDamaged = async (path: string) => {
      const entry = at(top + path);
      const check = entry && unpack(entry, () => {});
      return check ? check.then(() => false).catch(() => true) : false;
    };
    return {
      ...reading,
      copiesAtOnce: 2,
      isDamaged,
      /** A damaged text reads like one that a cut-off write has left: the copy holds another in its place. */
      readText: (path: string) =>
        reading.readText(path).catch(async (error: unknown) => {
          if (await isDamaged(path)) return "";
          throw error;
        }),
    };
  }

  return [...tops]
    .sort((a, b) => a.length - b.length)
    .map((top) => ({
      ...readingBelow(top),
      async list(path) {
        const below = [...entries.keys()].filter((name) => name.startsWith(top));
        return namesInside(
          below.map((name) => name.slice(top.length)),
          path,
        );
      },
      writeText: refuseWriting,
      copyIn: refuseWriting,
      remove: refuseWriting,
    }));
}

export interface NewZip extends FolderAdapter {
  /** Fails when any entry could not be written, whatever its writer made of that. */
  finish(): Promise<void>;
}

/** A folder that is always empty to its reader, and hands what is written on as the bytes of one zip. */
export function createZipFolder(write: (chunk: Uint8Array) => void): NewZip {
  const zip = new ZipWriter(new WritableStream({ write }), { useWebWorkers: false });
  let line: Promise<unknown> = Promise.resolve();
  let broken: { error: unknown } | null = null;

  function copyIn(content: Blob, path: string): Promise<void> {
    const added = line.then(async () => {
      assertSafePath(path);
      // Read whole first: a file that fails halfway would leave half an entry.
      const bytes = new Uint8Array(await content.arrayBuffer());
      // Programs that unpack while they read want size and checksum before the file. Left to find them by itself, the
      // library would hold a second copy of it meanwhile.
      const stored = {
        passThrough: true,
        compressionMethod: 0,
        uncompressedSize: bytes.length,
        crc32: Number.parseInt(await crc32(bytes), 16),
      };
      await zip.add(path, new Uint8ArrayReader(bytes), stored).catch((error: unknown) => {
        broken ??= { error };
        throw error;
      });
    });
    line = added.catch(() => {});
    return added;
  }

  return {
    ...readingFrom(async () => null),
    list: async () => [],
    remove: async () => {},
    copyIn,
    writeText: (path, text) => copyIn(new Blob([text]), path),
    async finish() {
      await line;
      if (broken) throw broken.error;
      await zip.close();
    },
  };
}
