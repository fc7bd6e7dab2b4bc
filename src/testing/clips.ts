import {
  AudioBufferSource,
  type AudioCodec,
  BufferTarget,
  CanvasSource,
  Mp4OutputFormat,
  Output,
  QUALITY_LOW,
} from "mediabunny";

const FRAMES_A_SECOND = 10;
const SAMPLE_RATE = 48_000;

/**
 * An MP4 of 160 × 90 with a tone. Its left half is red; its right half goes from black to blue as time passes. `still` is a
 * stretch of seconds without frames, as recorders of the screen leave one where nothing moves.
 */
export async function makeClip(
  seconds: number,
  { still: [stops, goesOn] = [0, 0], codec = "opus" as AudioCodec } = {},
): Promise<Blob> {
  const canvas = new OffscreenCanvas(160, 90);
  const context = canvas.getContext("2d") as OffscreenCanvasRenderingContext2D;
  const output = new Output({ format: new Mp4OutputFormat(), target: new BufferTarget() });
  const picture = new CanvasSource(canvas, { codec: "vp9", quality: QUALITY_LOW });
  const sound = new AudioBufferSource({ codec, quality: QUALITY_LOW });
  output.addVideoTrack(picture);
  output.addAudioTrack(sound);
  await output.start();
  const frames = seconds * FRAMES_A_SECOND;
  for (let frame = 0; frame < frames; frame++) {
    const time = frame / FRAMES_A_SECOND;
    if (time > stops && time < goesOn) continue;
    context.fillStyle = "red";
    context.fillRect(0, 0, 80, 90);
    context.fillStyle = `rgb(0 0 ${(255 * frame) / frames})`;
    context.fillRect(80, 0, 80, 90);
    await picture.add(time, 1 / FRAMES_A_SECOND);
  }
  const tone = new AudioBuffer({ length: seconds * SAMPLE_RATE, sampleRate: SAMPLE_RATE });
  tone.copyToChannel(
    Float32Array.from({ length: tone.length }, (_, at) => Math.sin(at / 20) / 4),
    0,
  );
  await sound.add(tone);
  await output.finalize();
  return new Blob([output.target.buffer as ArrayBuffer], { type: "video/mp4" });
}
