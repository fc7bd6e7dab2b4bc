/*
 * Runs real cuts and exports in a browser and judges them by the files they make. Clips are
 * generated, held as files and passed to `trimVideo` or `exportVideo`; the result is then read
 * back, played, and sampled for its colors. The clips' blue tells the time, so a single pixel
 * shows which moment a frame came from.
 */
import { BlobSource, Input, MP4 } from "mediabunny";
import { beforeAll, beforeEach, expect, it } from "vitest";
import { startDeadline } from "@/platform/deadline";
import { CACHE_URI, fileUri } from "@/platform/files/addresses";
import { paintedDrawing } from "@/platform/files/manipulateImage";
import { measureVideo, whenMediaEvent, withVideoPlayer } from "@/platform/files/measureMedia";
import { fileSystem, holdFile, readFile } from "@/platform/files/pageFiles";
import { drawFrame } from "@/platform/files/videoFrames";
import { makeClip } from "@/testing/clips";
import { holdLongTimers } from "@/testing/longTimers";
import { recordClip } from "@/testing/mediaFiles";
import { NO_EDITS } from "../imageEdits";
import { cancelVideoTrim, exportVideo, trimVideo, type VideoEditResult } from "./videoEdit";

/**
 * A start and an end of 0 stand for the whole video: the clip of 10 seconds comes out with 10 000
 * ms below.
 */
const WHOLE = { ...NO_EDITS, startMs: 0, endMs: 0, mute: false, overlayUri: null };

let clip = "";
beforeAll(async () => {
  clip = holdFile(await makeClip(10), "clip.mp4");
});
// A busy machine may take longer than the app waits for a worker or a player.
beforeEach(() => holdLongTimers());

const fileOf = async (result: VideoEditResult | null) =>
  (await readFile(result?.uri ?? "", "video/mp4")) as File;

const hasSound = async (file: Blob) =>
  (await new Input({ source: new BlobSource(file), formats: [MP4] }).getAudioTracks()).length > 0;

/** A frame as the browser plays it, on a grid of 8 × 8; the first one unless a time is named. */
const frameAt = (file: Blob, seconds = 0.01) =>
  withVideoPlayer(file, async (player) => {
    // The position is set once the metadata is there, and the frame is drawn only after the seek
    // has ended; before that the player may still show another one.
    await whenMediaEvent(player, "loadedmetadata");
    player.currentTime = seconds;
    await whenMediaEvent(player, "seeked");
    const context = new OffscreenCanvas(8, 8).getContext("2d") as OffscreenCanvasRenderingContext2D;
    await drawFrame(player, context);
    return (x: number, y: number) => [...context.getImageData(x, y, 1, 1).data];
  });

/** Not what the file says: sound that comes late shows only once the player has got to the end. */
const playedMs = (file: Blob) =>
  withVideoPlayer(file, async (player) => {
    // Both rates are set, because loading a source puts `playbackRate` back to the default one. At
    // 4 times the speed, 2500 ms take little more than 600.
    player.defaultPlaybackRate = player.playbackRate = 4;
    await player.play();
    await whenMediaEvent(player, "ended", (isUp) => startDeadline(isUp, 30_000));
    return player.duration * 1000;
  });

it.each([
  ["opus", false],
  ["opus", true],
  ["pcm-s16", false],
] as const)("cuts between key frames, as long as was chosen (%s, muted: %s)", async (codec, mute) => {
  const film = holdFile(await makeClip(10, { codec }), "film.mp4");
  const range = { startMs: 5500, endMs: 8000 };
  // `trimVideo` has no option for the sound, so the muted case goes through `exportVideo`.
  const result = await (mute
    ? exportVideo(film, { ...WHOLE, ...range, mute })
    : trimVideo(film, range.startMs, range.endMs));
  const file = await fileOf(result);
  // The duration in the answer and the one found by playing are checked apart, each to within a
  // quarter of a second.
  expect(Math.abs((result?.durationMs ?? 0) - 2500)).toBeLessThan(250);
  expect(Math.abs((await playedMs(file)) - 2500)).toBeLessThan(250);
  expect(await hasSound(file)).toBe(!mute);
  const blue = (await frameAt(file))(7, 4)[2] ?? 0;
  // The cut starts at 5500 of 10 000 ms, so its first frame should have 0.55 of full blue, about
  // 140. The 16 allowed are some 0.6 seconds, too few for a cut that starts a whole second off.
  expect(Math.abs(blue - 0.55 * 255)).toBeLessThan(16);
});

it.each([false, true])("cuts a recording of the screen where nothing moved (muted: %s)", async (mute) => {
  // The picture stands still from second 3 to 8. The cut starts at 5, so 2 seconds into it is
  // second 7, which still shows 3, and 4 seconds into it is second 9, which shows 9.
  const still = holdFile(await makeClip(10, { still: [3, 8], codec: "pcm-s16" }), "still.mp4");
  const file = await fileOf(await exportVideo(still, { ...WHOLE, startMs: 5000, endMs: 10_000, mute }));
  for (const [at, shown] of [
    [2, 3],
    [4, 9],
  ] as const) {
    const blueAt = async () => (await frameAt(file, at))(7, 4)[2] ?? 0;
    // Right after a seek, a busy browser may still draw the first frame.
    await expect.poll(async () => Math.abs((await blueAt()) - (shown / 10) * 255)).toBeLessThan(16);
  }
});

it("turns, crops to even sizes, mutes and draws over the whole video", async () => {
  const paths = [{ data: "M0,8 L8,8", color: "lime", lineWidth: 4 }];
  const overlayUri = holdFile(
    await paintedDrawing({ width: 8, height: 8, paths, labels: [] }),
    "overlay.png",
  );
  const crop = { x: 0, y: 0, width: 0.5, height: 1 };
  const result = await exportVideo(clip, { ...WHOLE, rotation: 90, crop, mute: true, overlayUri });
  expect(result).toMatchObject({ width: 44, height: 160, durationMs: 10_000 });
  const file = await fileOf(result);
  expect(await hasSound(file)).toBe(false);
  const at = await frameAt(file);
  // Gives the first bright channel in three rows of one column: 0 is red and 1 is green, from the
  // lime line along the lower edge. 3 is alpha, so no color is bright there.
  expect([0, 5, 7].map((y) => at(4, y).findIndex((channel) => channel > 128))).toEqual([0, 3, 1]);
});

it("makes a browser's own recording into a file that plays", async () => {
  const result = await exportVideo(holdFile(await recordClip(), "a.webm"), WHOLE);
  expect(await measureVideo(await fileOf(result))).toMatchObject({ width: 640, height: 360 });
});

it("leaves no file when it fails or is canceled", async () => {
  const files = () => fileSystem.list(fileUri(CACHE_URI, "video-edits"));
  // Earlier tests leave their results in this folder, so the list is compared with itself and not
  // with an empty one.
  const before = await files();
  // 700 ms are less than the shortest cut, so this is refused before a job starts.
  await expect(trimVideo(clip, 500, 1200)).rejects.toMatchObject({ code: "failed" });
  await expect(trimVideo(holdFile(new Blob(["no video"]), "a"), 0, 2000)).rejects.toMatchObject({
    code: "failed",
  });
  // Passed as the progress callback, so the first report cancels the job from within.
  await expect(trimVideo(clip, 0, 9000, cancelVideoTrim)).rejects.toMatchObject({ code: "canceled" });
  expect(await files()).toEqual(before);
});
