/*
 * Offers the benchmarks a handle, `filesBench`, on the app's file storage from within a page.
 * Imports go through the app's own media code, while the bare copies and the planting of files go
 * to workers. The files to import or copy are those in the page's file input, so it must be filled
 * first. Both timed calls remove what they stored, so that the next round starts alike.
 */
import { removeAssetFiles } from "@/media/files/assetCommit";
import { isStored } from "@/media/import/importOutcome";
import { systemMedia } from "@/media/import/systemMedia";
import { CACHE_URI } from "@/platform/files/addresses";
import { fileSystem, holdFile } from "@/platform/files/pageFiles";
import { createCaller } from "@/platform/worker/rpc";
import { drawPhoto } from "@/testing/mediaFiles";

const startWorker = () =>
  createCaller(new Worker(new URL("./filesWorker.ts", import.meta.url), { type: "module" }));
const worker = startWorker();
/**
 * A second worker, so that the fingerprint is taken in parallel with the copy and not after it.
 */
const digester = startWorker();
const chosen = () => [...(document.querySelector("input")?.files ?? [])];
const picked = () => chosen()[0] as File;

let longestTask = 0;
const tasks = new PerformanceObserver((list) => {
  // Kept over all rounds, so it is the worst task since the first import, not that of the last
  // one.
  longestTask = Math.max(longestTask, ...list.getEntries().map(({ duration }) => duration));
});

const bench = {
  /** The browser reports none below 50 ms. */
  longestTask: () => longestTask,
  async importMs() {
    // Not before: running this page's own script may be one.
    tasks.observe({ type: "longtask" });
    const began = performance.now();
    const resolve = async () => ({ uri: holdFile(picked(), "a.mp4"), width: 0, height: 0 });
    const outcome = await systemMedia.importFile({ name: "a.mp4", resolve }, () => true);
    const duration = performance.now() - began;
    if (!isStored(outcome)) throw new Error(JSON.stringify(outcome));
    // After the clock has stopped, so the removal doesn't count.
    await removeAssetFiles(fileSystem, "media", outcome.candidate.id);
    return duration;
  },
  /** With the fingerprint taken beside it, as machines differ in how long that takes next to a write. */
  async bareCopyMs() {
    const began = performance.now();
    // One file after another; for each, the slower of copy and fingerprint sets the time.
    for (const file of chosen())
      await Promise.all([worker.call(["bareCopy"], [file]), digester.call(["bareDigest"], [file])]);
    const duration = performance.now() - began;
    await fileSystem.remove(CACHE_URI);
    return duration;
  },
  async plantPhotos(
    ids: string[],
    size = { width: 2000, height: 1500 },
    thumbnailSize = { width: 1280, height: 960 },
  ) {
    await worker.call(["plantPhotos"], [ids, await drawPhoto(size), await drawPhoto(thumbnailSize)]);
  },
  plantDirectories: (ids: string[]) => worker.call(["plantDirectories"], [ids]),
};

declare global {
  var filesBench: typeof bench;
}
globalThis.filesBench = bench;
