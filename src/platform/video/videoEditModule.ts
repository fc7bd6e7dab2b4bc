import { createGeneration } from "@/lib/generation";
import { startDeadline } from "../deadline";
import { CACHE_URI, fileUri } from "../files/addresses";
import { fileSystem, readFile } from "../files/pageFiles";
import { optionalModule } from "../modules";
import { lazyWorker } from "../worker/lazyWorker";
import type { VideoEditModule, VideoEditResult, VideoExportOptions } from "./protocol";
import type { VideoJob } from "./videoWorker";

/** A long video takes long, so the deadline is for a job that gets no further. */
const STALLED_MS = 30_000;

const listeners = new Set<(event: { fraction: number }) => void>();
const jobs = createGeneration();
let running = false;
let cancelDeadline = () => {};

const worker = lazyWorker(
  () => new Worker(new URL("./videoWorker.ts", import.meta.url), { type: "module" }),
  (caller) =>
    caller.onNotice("progress", (fraction: number) => {
      renewDeadline();
      for (const listener of listeners) listener({ fraction });
    }),
);

function renewDeadline(): void {
  cancelDeadline();
  cancelDeadline = startDeadline(worker.stop, STALLED_MS);
}

async function run(
  sourceUri: string,
  { overlayUri, ...options }: VideoExportOptions,
): Promise<VideoEditResult> {
  const isWanted = jobs.next();
  const source = await readFile(sourceUri);
  const overlay = overlayUri === null ? null : await readFile(overlayUri);
  if (!source || (overlayUri !== null && !overlay)) throw new Error("a file is missing");
  if (!isWanted()) throw new Error("canceled");
  const uri = fileUri(CACHE_URI, "video-edits", `${crypto.randomUUID()}.mp4`);
  const job: VideoJob = { ...options, source, overlay, uri };
  running = true;
  renewDeadline();
  try {
    return await worker.call<VideoEditResult>(["convert"], [job], { ConversionCanceledError: null });
  } catch (error) {
    // Where a worker that was ended still holds the file, it goes with the other temporary ones.
    await fileSystem.remove(uri).catch(() => {});
    throw error;
  } finally {
    running = false;
    cancelDeadline();
    worker.stop();
  }
}

const PICTURE_AS_IT_IS = { rotation: 0, flipped: false, crop: null, mute: false, overlayUri: null } as const;

const browserModule: VideoEditModule = {
  // A cut copies packets, which any browser can. Only an export needs its encoders.
  protocol: typeof VideoEncoder === "function" ? 2 : 1,
  trim: (uri, startMs, endMs) => run(uri, { ...PICTURE_AS_IT_IS, startMs, endMs }),
  export: run,
  cancel() {
    jobs.cancel();
    // The job's own promise reports how it ended.
    if (running) worker.call(["cancel"]).catch(() => {});
  },
  addListener(_event, listener) {
    listeners.add(listener);
    return { remove: () => void listeners.delete(listener) };
  },
};

/** Ours stands outside the registry of modules, which workers import too: each would carry this one's code. */
export function videoEditModule(): Partial<VideoEditModule> | null {
  return optionalModule("OrvellineVideoEdit") ?? (typeof Worker === "function" ? browserModule : null);
}
