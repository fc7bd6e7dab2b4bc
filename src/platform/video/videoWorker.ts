import {
  BlobSource,
  Conversion,
  ConversionCanceledError,
  type ConversionVideoOptions,
  EncodedPacketSink,
  getFirstEncodableVideoCodec,
  Input,
  type InputVideoTrack,
  MATROSKA,
  MP4,
  Mp4OutputFormat,
  Output,
  QTFF,
  StreamTarget,
  type StreamTargetChunk,
  WEBM,
} from "mediabunny";
import { MAX_DRAWN_PIXELS } from "../files/measureMedia";
import { openSyncFile, privateFiles } from "../files/privateFiles";
import { CHUNK_BYTES, type SyncFile, writeWhole } from "../files/syncFile";
import { sendNotice, serveCalls } from "../worker/rpc";
import { playsHiddenFrames } from "./hiddenFrames";
import type { VideoEditResult, VideoExportOptions } from "./protocol";

export interface VideoJob extends Omit<VideoExportOptions, "overlayUri"> {
  source: Blob;
  overlay: Blob | null;
  /** Where the result is written. */
  uri: string;
}

// The page starts a worker for each job.
let conversion: Conversion | undefined;
let canceled = false;

/** Seconds by which the picture may run ahead. */
const LATEST_FRAME = 0.1;
/** A cut is made at a whole millisecond. */
const MILLISECOND = 0.001;

const open = (file: Blob) =>
  new Input({ source: new BlobSource(file), formats: [MP4, QTFF, WEBM, MATROSKA] });

/** An encoder that is given an odd size refuses, and another codec would be taken without notice. */
const even = (length: number) => Math.max(2, 2 * Math.floor(Math.round(length) / 2));

async function overlayPainter(overlay: Blob, width: number, height: number) {
  const picture = await createImageBitmap(overlay);
  const canvas = new OffscreenCanvas(width, height);
  const context = canvas.getContext("2d") as OffscreenCanvasRenderingContext2D;
  const process: ConversionVideoOptions["process"] = (sample) => {
    sample.draw(context, 0, 0, width, height);
    context.drawImage(picture, 0, 0, width, height);
    return canvas;
  };
  return process;
}

/**
 * Whether a frame begins at the cut or right after it. Recorders of the screen store none while nothing moves, and
 * Chromium begins a copy with its first frame after the cut: ahead of the sound, or with none at all.
 */
async function hasFrameAt(track: InputVideoTrack, start: number): Promise<boolean> {
  const frame = await new EncodedPacketSink(track).getPacket(start + LATEST_FRAME, { metadataOnly: true });
  return frame !== null && frame.timestamp >= start;
}

/** Whether a copy has nothing to hide. */
async function hasKeyFrameAt(track: InputVideoTrack, start: number): Promise<boolean> {
  const frame = await new EncodedPacketSink(track).getKeyPacket(start, { metadataOnly: true });
  return frame !== null && start - frame.timestamp < MILLISECOND;
}

/**
 * Recorders of the screen may end the picture long before the sound. After that a decoder gives no frame to encode, but
 * browsers show the last one of a copy, unless it is VP9 or AV1.
 */
async function endsBefore(track: InputVideoTrack, start: number): Promise<boolean> {
  const codec = await track.getCodec();
  return (codec === "avc" || codec === "hevc") && (await track.computeDuration()) <= start;
}

async function playsWhenCopied(track: InputVideoTrack, { startMs, mute }: VideoJob): Promise<boolean> {
  // An MP4 can hold VP8, but browsers don't play it there.
  if ((await track.getCodec()) === "vp8") return false;
  if (startMs === 0 || typeof VideoEncoder !== "function") return true;
  // A copy keeps hidden frames before the cut, and Chromium plays Opus and PCM late by their length.
  const sound = mute ? null : await (await track.input.getPrimaryAudioTrack())?.getCodec();
  if (/^(opus|vorbis|pcm)/.test(sound ?? "")) return false;
  const start = startMs / 1000;
  const begins = playsHiddenFrames() ? hasKeyFrameAt : hasFrameAt;
  return (await begins(track, start)) || (await endsBefore(track, start)) || !(await track.canDecode());
}

async function videoOptions(track: InputVideoTrack, job: VideoJob): Promise<ConversionVideoOptions> {
  const { rotation, flipped, overlay } = job;
  if (rotation === 0 && !flipped && !job.crop && !overlay && (await playsWhenCopied(track, job))) return {};

  const shown = [await track.getDisplayWidth(), await track.getDisplayHeight()];
  const [wholeWidth = 0, wholeHeight = 0] = rotation % 180 === 0 ? shown : shown.toReversed();
  if (wholeWidth * wholeHeight > MAX_DRAWN_PIXELS) throw new Error("the picture is too large");
  const part = job.crop ?? { x: 0, y: 0, width: 1, height: 1 };
  const [width, height] = [even(part.width * wholeWidth), even(part.height * wholeHeight)];
  const left = Math.max(0, Math.min(Math.round(part.x * wholeWidth), wholeWidth - width));
  const top = Math.max(0, Math.min(Math.round(part.y * wholeHeight), wholeHeight - height));
  return {
    rotate: rotation,
    flip: flipped,
    crop: { left, top, width, height },
    // Not every player heeds a mirror that is only noted in the file.
    allowTransformationMetadata: false,
    forceTranscode: true,
    codec: (await getFirstEncodableVideoCodec(["avc", "vp9", "av1"], { width, height })) ?? "avc",
    process: overlay ? await overlayPainter(overlay, width, height) : undefined,
  };
}

function progressByPercent(): (fraction: number) => void {
  let reported = { percent: -1, at: 0 };
  return (fraction) => {
    const now = { percent: Math.round(fraction * 100), at: Date.now() };
    // Once a second in any case: the page takes silence for a stall.
    if (now.percent === reported.percent && now.at - reported.at < 1000) return;
    reported = now;
    sendNotice(self, "progress", fraction);
  };
}

async function write(job: VideoJob, file: SyncFile): Promise<void> {
  const sink = new WritableStream<StreamTargetChunk>({
    write: ({ data, position }) => writeWhole(file, data, position),
  });
  conversion = await Conversion.init({
    input: open(job.source),
    output: new Output({
      format: new Mp4OutputFormat({ fastStart: false }),
      target: new StreamTarget(sink, { chunked: true, chunkSize: CHUNK_BYTES }),
    }),
    tracks: "primary",
    trim: job.endMs > 0 ? { start: job.startMs / 1000, end: job.endMs / 1000 } : undefined,
    video: (track) => videoOptions(track, job),
    audio: async (track) => ({
      discard: job.mute,
      // As with VP8.
      codec: (await track.getCodec()) === "vorbis" ? "opus" : undefined,
    }),
    showWarnings: false,
  });
  if (canceled) throw new ConversionCanceledError();
  // Otherwise a picture that can't be decoded would "succeed" as sound alone.
  const lost = conversion.discardedTracks.find(({ reason }) => reason !== "discarded_by_user");
  if (lost) throw new Error(lost.reason);
  conversion.onProgress = progressByPercent();
  await conversion.execute();
  file.flush();
}

async function measure(uri: string): Promise<VideoEditResult> {
  const written = await privateFiles.read(uri);
  const input = written && open(written);
  const track = await input?.getPrimaryVideoTrack();
  if (!input || !track) throw new Error("the result has no picture");
  const durationMs = (await input.computeDuration()) * 1000;
  return { uri, durationMs, width: await track.getDisplayWidth(), height: await track.getDisplayHeight() };
}

serveCalls(self, {
  async convert(job: VideoJob) {
    const file = await openSyncFile(job.uri);
    await write(job, file).finally(() => file.close());
    return measure(job.uri);
  },
  cancel() {
    canceled = true;
    return conversion?.cancel();
  },
});
