/*
 * Does the file work that the benchmark page asks for over RPC. Two calls are baselines, a plain
 * copy and a plain fingerprint; the other two plant the files or just the directories of assets,
 * by the same paths that the app uses, so that a notebook can refer to them.
 */
import { createMD5 } from "hash-wasm";
import { assetDirectoryUri } from "@/media/files/assetPaths";
import type { ImportReceipt } from "@/media/import/receipts";
import { CACHE_URI, fileUri } from "@/platform/files/addresses";
import { openSyncFile, privateFiles } from "@/platform/files/privateFiles";
import { forEachChunk } from "@/platform/files/syncFile";
import { serveCalls } from "@/platform/worker/rpc";

const AT_ONCE = 25;

serveCalls(self, {
  /** A flushed copy and nothing else. */
  async bareCopy(source: Blob) {
    const file = await openSyncFile(fileUri(CACHE_URI, "bare"));
    let at = 0;
    // `write` answers how many bytes it wrote, which moves the position on for the next chunk.
    await forEachChunk(source, (bytes) => {
      at += file.write(bytes, { at });
    });
    // Without the flush the baseline could leave out the time the data takes to reach the disk.
    file.flush();
    file.close();
  },
  /** The fingerprint and nothing else. */
  async bareDigest(source: Blob) {
    const digest = await createMD5();
    await forEachChunk(source, (bytes) => digest.update(bytes));
    return digest.digest();
  },
  /** Gives each asset the same files, without the care of an import. */
  async plantPhotos(ids: string[], payload: Blob, thumbnail: Blob) {
    const receipt: Omit<ImportReceipt, "id"> = {
      version: 1,
      kind: "local-media-import",
      displayName: "a.jpg",
      mimeType: "image/jpeg",
      size: payload.size,
      importedAt: 0,
      fingerprint: "0".repeat(32),
      metadata: { type: "image", width: 2000, height: 1500 },
    };
    // In batches, so that the number of files open together stays bounded: 500 ids make 20 batches
    // of 25, and each asset has one file open at a time.
    for (let at = 0; at < ids.length; at += AT_ONCE) {
      const writes = ids.slice(at, at + AT_ONCE).map(async (id) => {
        const files = {
          payload,
          "thumb.jpg": thumbnail,
          "receipt.json": new Blob([JSON.stringify({ ...receipt, id })]),
        };
        for (const [name, content] of Object.entries(files)) {
          const file = await openSyncFile(fileUri(assetDirectoryUri("media", id), name));
          file.write(new Uint8Array(await content.arrayBuffer()), { at: 0 });
          file.close();
        }
      });
      await Promise.all(writes);
    }
  },
  plantDirectories: (ids: string[]) =>
    Promise.all(ids.map((id) => privateFiles.makeDirectory(assetDirectoryUri("media", id)))),
});
