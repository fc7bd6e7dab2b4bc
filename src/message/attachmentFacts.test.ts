/*
 * Pins the size of a lone tile, the spoken labels of attachments, and the texts for file sizes and
 * durations, mostly at the values where the result changes.
 */
import { expect, test } from "vitest";
import { en } from "@/strings/tables/en";
import { attachmentLabel, formatDuration, formatSize, singleTileSize } from "./attachmentFacts";

test.each([
  [4000, 3000, false, 240, 180],
  [3000, 4000, false, 180, 240],
  [3000, 4000, true, 240, 300],
  [8000, 1000, false, 240, 150],
  [null, null, false, 240, 240],
])("a lone picture of %s × %s (fill: %s) is %s × %s", (width, height, fill, ...tile) => {
  // The ratio is held between 0.6 and 1.6: 8000 × 1000 gives 8, cut to 1.6, so the height is 240 /
  // 1.6 = 150. An unknown size counts as square.
  expect(Object.values(singleTileSize({ width, height }, undefined, fill))).toEqual(tile);
});

test("several of a kind are told apart by their place, unless they have a name", () => {
  const assets = (["image", "video", "file", "image", "image"] as const).map((kind, index) => ({
    id: String(index),
    kind,
    displayName: "a.pdf",
    caption: index === 3 ? "Sea" : null,
  }));
  expect(assets.map((asset) => attachmentLabel(asset, en, assets))).toEqual([
    "Photo 1 of 3",
    "Video",
    "File: a.pdf",
    "Photo: Sea",
    "Photo 3 of 3",
  ]);
});

test("sizes and durations at their turning points", () => {
  // One byte short of a megabyte still rounds to 1024 KB.
  expect([0, 1_048_575, 1_048_576].map(formatSize)).toEqual(["1\u00a0KB", "1024\u00a0KB", "1.0\u00a0MB"]);
  // Rounding comes before the split into minutes, so 59,500 ms is 1:00, not 0:60.
  expect([59_499, 59_500, 3_600_000].map(formatDuration)).toEqual(["0:59", "1:00", "60:00"]);
});
