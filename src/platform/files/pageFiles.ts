import { type LazyWorker, lazyWorker } from "../worker/lazyWorker";
import type { FileSystem } from "./fileSystem";
import { browserHandles, browserLocks, createFileReader } from "./handles";
import { createPageFiles } from "./pageFileSystem";

export { holdFile, releaseFile } from "./heldFiles";

const LARGE_BYTES = 8 * 1024 * 1024;

const startWorker = () => new Worker(new URL("./fileWorker.ts", import.meta.url), { type: "module" });
const worker = lazyWorker(startWorker);
const secondWorker = lazyWorker(startWorker);
const copying = new Map([worker, secondWorker].map((each) => [each, 0]));

/** Each piece of a copy keeps its worker busy, so two photos are copied by two workers. */
function copyBesides(args: unknown[]): Promise<unknown> {
  const countOf = (each: LazyWorker) => copying.get(each) ?? 0;
  const chosen = countOf(secondWorker) < countOf(worker) ? secondWorker : worker;
  copying.set(chosen, countOf(chosen) + 1);
  return chosen.call(["copyWithDigest"], args).finally(() => copying.set(chosen, countOf(chosen) - 1));
}

const files = createPageFiles({ ...createFileReader(browserHandles), ...browserLocks }, (operation, args) =>
  operation === "copyWithDigest" ? copyBesides(args) : worker.call([operation], args),
);

/** Digesting takes nearly as long as writing, so for a large file the two run side by side. */
async function copyWithDigest(source: Blob, uri: string) {
  if (source.size <= LARGE_BYTES) return files.fileSystem.copyWithDigest(source, uri);
  const md5 = secondWorker.call<string>(["digest"], [source]);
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
