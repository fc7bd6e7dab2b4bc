import { lazyWorker } from "../worker/lazyWorker";
import type { FileSystem } from "./fileSystem";
import { browserHandles, browserLocks, createFileReader } from "./handles";
import { createPageFiles } from "./pageFileSystem";

export { holdFile, releaseFile } from "./heldFiles";

const LARGE_BYTES = 8 * 1024 * 1024;

const startWorker = () =>
  lazyWorker(() => new Worker(new URL("./fileWorker.ts", import.meta.url), { type: "module" }));
const worker = startWorker();
/** A copy keeps its worker busy, and would hold up the many small steps of the others. */
const copiers = [startWorker(), startWorker()].map((worker) => ({ worker, copies: 0 }));

async function callCopier<Result>(operation: string, args: unknown[]): Promise<Result> {
  const copier = copiers.reduce((one, other) => (other.copies < one.copies ? other : one));
  copier.copies++;
  try {
    return await copier.worker.call<Result>([operation], args);
  } finally {
    copier.copies--;
  }
}

const files = createPageFiles({ ...createFileReader(browserHandles), ...browserLocks }, (operation, args) =>
  operation === "copyWithDigest" ? callCopier(operation, args) : worker.call([operation], args),
);

/** Digesting takes nearly as long as writing, so for a large file the two run side by side. */
async function copyWithDigest(source: Blob, uri: string) {
  if (source.size <= LARGE_BYTES) return files.fileSystem.copyWithDigest(source, uri);
  const md5 = callCopier<string>("digest", [source]);
  // Its failure is thrown only after the write, because the caller then removes the file, which must be closed.
  md5.catch(() => {});
  await files.fileSystem.write(uri, source);
  const [size] = await files.fileSystem.sizes([uri]);
  return { size: size ?? 0, md5: await md5 };
}

/** The private files as the page has them. Reading one starts no worker. */
export const fileSystem: FileSystem = { ...files.fileSystem, copyWithDigest };

/** The file behind any address, or null; never rejects. A stored file has no type unless one is given. */
export const readFile = files.readFile;

/** Calls the listener with the address of each file or directory that the page has changed. */
export const onFileChange = files.onFileChange;
