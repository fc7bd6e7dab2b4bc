/*
 * Checks requests for cutting or exporting a video, hands them to the platform's module and checks
 * what comes back. `trimVideo` and `exportVideo` both go through `runJob`, which allows one job at
 * a time by means of the shared `running`. `cancelVideoTrim` marks that job, and `runJob` reads
 * the mark when the module answers or fails. Without a fitting module the result is null; other
 * failures become a `VideoTrimError`.
 */
import { clamp } from "@/lib/clamp";
import { fileSystem } from "@/platform/files/pageFiles";
import type { VideoEditModule, VideoEditResult, VideoExportOptions } from "@/platform/video/protocol";
import { videoEditModule } from "@/platform/video/videoEditModule";
import { isFileUri } from "../../import/fileChecks";
import { validTrimRange } from "./trimRange";

export type { VideoEditResult };

const VIDEO_EDIT_PROTOCOL = 1;
const VIDEO_EXPORT_PROTOCOL = 2;
const MIN_CROP_SIDE = 0.05;

export class VideoTrimError extends Error {
  override name = "VideoTrimError";
  readonly code: "failed" | "canceled";
  constructor(code: "failed" | "canceled", options?: ErrorOptions) {
    super(`video trim ${code}`, options);
    this.code = code;
  }
}

export const wasCanceled = (error: unknown): boolean =>
  error instanceof VideoTrimError && error.code === "canceled";

type OnProgress = (fraction: number) => void;

let running: { module: VideoEditModule; canceled: boolean } | null = null;

/**
 * The module has to have both `trim` and `addListener`, and at least the protocol asked for; one
 * that names no protocol counts as 0.
 */
function moduleOf(protocol: number): VideoEditModule | null {
  const found = videoEditModule();
  const usable = typeof found?.trim === "function" && typeof found.addListener === "function";
  return usable && (found.protocol ?? 0) >= protocol ? (found as VideoEditModule) : null;
}

export const videoTrimAvailable = (): boolean => moduleOf(VIDEO_EDIT_PROTOCOL) !== null;

export const videoExportAvailable = (): boolean =>
  typeof moduleOf(VIDEO_EXPORT_PROTOCOL)?.export === "function";

function wholeAboveZero(value: number | undefined): number {
  if (value === undefined || !Number.isFinite(value) || value <= 0) throw new VideoTrimError("failed");
  return Math.round(value);
}

/** Removes a result that was imported or isn't wanted. One that stays goes with the other temporary files. */
export const discardVideoResult = ({ uri }: VideoEditResult): Promise<void> =>
  fileSystem.remove(uri).catch(() => {});

async function runJob(
  module: VideoEditModule,
  start: () => Promise<VideoEditResult> | undefined,
  onProgress: OnProgress | undefined,
): Promise<VideoEditResult> {
  // A second job is refused and not queued. This stands before the `try`, so the refusal doesn't
  // reach the `finally`, which would clear the job that is running.
  if (running) throw new VideoTrimError("failed");
  const job = { module, canceled: false };
  const subscription = module.addListener("onProgress", ({ fraction }) => {
    if (Number.isFinite(fraction)) onProgress?.(clamp(fraction, 0, 1));
  });
  // Set before `start` is called, so that a cancel from the first progress report finds the job.
  running = job;
  try {
    const answer = await start();
    if (!answer || !isFileUri(answer.uri)) throw new VideoTrimError("failed");
    if (!job.canceled) return { ...answer, durationMs: wholeAboveZero(answer.durationMs) };
    await discardVideoResult(answer);
    throw new VideoTrimError("canceled");
  } catch (cause) {
    // Also catches the errors thrown just above. The mark decides the code, so whatever the module
    // rejects with after a cancel ends as canceled, with the first error kept as the cause.
    throw new VideoTrimError(job.canceled ? "canceled" : "failed", { cause });
  } finally {
    subscription.remove();
    running = null;
  }
}

/** Cuts a part of the video into a new file. Null where nothing can; rejects only with `VideoTrimError`. */
export async function trimVideo(uri: string, startMs: number, endMs: number, onProgress?: OnProgress) {
  const module = moduleOf(VIDEO_EDIT_PROTOCOL);
  if (!module) return null;
  const [start, end] = [Math.round(startMs), Math.round(endMs)];
  // The video's length isn't known here, so the end stands in for it. 500 to 1200 is refused, as
  // 700 is below 1000, but 0 to 800 passes as a short video kept whole.
  if (!isFileUri(uri) || !validTrimRange(start, end, end)) throw new VideoTrimError("failed");
  return runJob(module, () => module.trim(uri, start, end), onProgress);
}

/** Rounded, with the crop held inside the picture; null when the options can't be carried out. */
export function normalizeExportOptions(options: VideoExportOptions): VideoExportOptions | null {
  const [startMs, endMs] = [Math.round(options.startMs), Math.round(options.endMs)];
  // A range from 0 to 0 passes this check too.
  if (!validTrimRange(startMs, endMs, endMs) || ![0, 90, 180, 270].includes(options.rotation)) return null;
  if (options.overlayUri !== null && !isFileUri(options.overlayUri)) return null;
  if (!options.crop) return { ...options, startMs, endMs };
  const [x, y] = [clamp(options.crop.x, 0, 1), clamp(options.crop.y, 0, 1)];
  // Width and height get what is left beside the corner: with x at 0.7, a width of 0.5 becomes
  // 0.3. With x at 0.98 just 0.02 would be left, which is below `MIN_CROP_SIDE` and gives null.
  const [width, height] = [clamp(options.crop.width, 0, 1 - x), clamp(options.crop.height, 0, 1 - y)];
  return Math.min(width, height) >= MIN_CROP_SIDE
    ? { ...options, startMs, endMs, crop: { x, y, width, height } }
    : null;
}

/** As `trimVideo`, and also turns, mirrors, crops, mutes and lays a picture over the video. */
export async function exportVideo(uri: string, options: VideoExportOptions, onProgress?: OnProgress) {
  const module = moduleOf(VIDEO_EXPORT_PROTOCOL);
  if (!module?.export) return null;
  const checked = normalizeExportOptions(options);
  if (!isFileUri(uri) || !checked) throw new VideoTrimError("failed");
  const result = await runJob(module, () => module.export?.(uri, checked), onProgress);
  // `runJob` checks the duration alone; an export has to name its size as well.
  return { ...result, width: wholeAboveZero(result.width), height: wholeAboveZero(result.height) };
}

/** The running job ends as canceled, even one that has just finished its file. */
export function cancelVideoTrim(): void {
  if (!running) return;
  // Marked before the module is told, so the job ends as canceled even if `cancel` throws.
  // `running` stays set until `runJob` is through, and a new job is refused until then.
  running.canceled = true;
  try {
    running.module.cancel();
  } catch {
    // The job's result is dropped all the same.
  }
}
