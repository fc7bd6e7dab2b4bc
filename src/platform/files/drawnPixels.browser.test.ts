/*
 * Replaces the canvas reading with altered copies of the real one, and checks which alterations
 * `readsDrawnPixels` accepts.
 */
import { afterEach, expect, it, vi } from "vitest";
import { readsDrawnPixels } from "./drawnPixels";

afterEach(() => void vi.restoreAllMocks());

it.each([
  ["the pixels as drawn", (value: number) => value, true],
  ["a faint noise", (value: number) => value + 2, true],
  ["random pixels", () => Math.random() * 256, false],
  ["white", () => 255, false],
  ["nothing", () => 0, false],
])("tells whether a reading gives back the picture: %s", (_what, change, tells) => {
  // Taken before the spy replaces it, so that the mock can still make a true reading.
  const { getImageData } = OffscreenCanvasRenderingContext2D.prototype;
  vi.spyOn(OffscreenCanvasRenderingContext2D.prototype, "getImageData").mockImplementation(function (
    this: OffscreenCanvasRenderingContext2D,
    ...area
  ) {
    const read = getImageData.apply(this, area);
    // The clamped array keeps results within 0 to 255: the faint noise turns 64 into 66 but leaves
    // an alpha of 255.
    read.data.set(read.data.map(change));
    return read;
  });
  expect(readsDrawnPixels()).toBe(tells);
});
