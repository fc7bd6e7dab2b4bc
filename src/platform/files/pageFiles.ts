import { lazyWorker } from "../worker/lazyWorker";
import { browserHandles, browserLocks, createFileReader } from "./handles";
import { createPageFiles } from "./pageFileSystem";

export { holdFile, releaseFile } from "./heldFiles";

const worker = lazyWorker(() => new Worker(new URL("./fileWorker.ts", import.meta.url), { type: "module" }));

const files = createPageFiles({ ...createFileReader(browserHandles), ...browserLocks }, (operation, args) =>
  worker.call([operation], args),
);

/** The private files as the page has them. Reading one starts no worker. */
export const fileSystem = files.fileSystem;

/** The file behind any address, or null; never rejects. A stored file has no type unless one is given. */
export const readFile = files.readFile;

/** Hears the address of each file or directory that the page has had altered. */
export const onFileChange = files.onFileChange;
