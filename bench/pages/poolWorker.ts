/*
 * Replaces the notebook's database with the file it is sent. The old write-ahead log goes first,
 * as it belongs to the old contents, and the pool is paused before the answer so that its files
 * are free for the app.
 */
import { loadEngine, openFilePool } from "@/database/filePool";
import { DEFAULT_DATABASE_NAME } from "@/platform/storage/storageDirectories";

self.onmessage = async ({ data: file }: MessageEvent<File>) => {
  const { files } = await openFilePool(await loadEngine());
  files.unlink(`/${DEFAULT_DATABASE_NAME}-wal`);
  await files.importDb(`/${DEFAULT_DATABASE_NAME}`, await file.arrayBuffer());
  files.pauseVfs();
  self.postMessage("imported");
};
