/*
 * Shrinks pictures through the real resize worker and compares each copy with the browser's own
 * decoding of the original, by exact size and by colours at four points. That decoded bitmap also
 * serves as the measured, upright size that `resizeToJpeg` needs from its caller.
 */
import { expect, test } from "vitest";
import { drawPhoto } from "@/testing/mediaFiles";
import { resizeToJpeg } from "./resizeImage";

async function drawInWideColours(): Promise<Blob> {
  const canvas = new OffscreenCanvas(2000, 1500);
  const context = canvas.getContext("2d", { colorSpace: "display-p3" }) as OffscreenCanvasRenderingContext2D;
  context.fillStyle = "color(display-p3 0.9 0.3 0.2)";
  context.fillRect(0, 0, 2000, 1500);
  return canvas.convertToBlob({ type: "image/jpeg" });
}

/** The colours at a quarter and three quarters of both sides. */
function coloursOf(picture: ImageBitmap): number[][] {
  // A canvas is sRGB by default, so a Display P3 photo and its copy are compared in one colour
  // space.
  const canvas = new OffscreenCanvas(picture.width, picture.height);
  const context = canvas.getContext("2d") as OffscreenCanvasRenderingContext2D;
  context.drawImage(picture, 0, 0);
  const at = (x: number, y: number) => [
    ...context.getImageData(x * picture.width, y * picture.height, 1, 1).data,
  ];
  return [at(0.25, 0.25), at(0.75, 0.25), at(0.25, 0.75), at(0.75, 0.75)];
}

// With a long side of 640, 2000 × 1500 is scaled by 0.32 to 640 × 480. The scale is capped at 1,
// so 400 × 300 stays.
test.each<[string, () => Promise<Blob>, number, [number, number]]>([
  ["a photo", () => drawPhoto({ width: 2000, height: 1500 }), 640, [640, 480]],
  [
    "one that was taken upright",
    () => drawPhoto({ width: 2000, height: 1500, turned: true }),
    640,
    [480, 640],
  ],
  ["one with the colours of a phone's camera", drawInWideColours, 640, [640, 480]],
  ["a small one", () => drawPhoto({ width: 400, height: 300 }), 640, [400, 300]],
])("the small copy of %s looks like it", async (_, draw, longSide, expected) => {
  const photo = await draw();
  const whole = await createImageBitmap(photo);
  const small = await createImageBitmap(await resizeToJpeg(photo, whole, longSide, 0.9));
  expect([small.width, small.height]).toEqual(expected);
  const differences = coloursOf(small).flatMap((colour, place) =>
    colour.map((value, channel) => Math.abs(value - (coloursOf(whole)[place]?.[channel] ?? 0))),
  );
  // JPEG coding and smoothing shift values slightly, so a channel may be off by up to 7.
  expect(Math.max(...differences)).toBeLessThan(8);
});
