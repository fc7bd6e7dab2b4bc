/*
 * Checks the rules for a stage item without rendering anything: which assets get a new file, what
 * the info chip says, and where a text lands after a quarter turn. The assets differ only in kind,
 * so a differing outcome comes from the kind and the patch.
 */
import { expect, it } from "vitest";
import { type ImageEdits, NO_EDITS } from "../imageEdits";
import { changedAssets, EMPTY_ITEM, infoChipText, type StageItem, turnedOnce, withEdits } from "./stageItems";
import { newText } from "./textOverlay";

const asset = (kind: "image" | "gif" | "video") => ({
  id: kind,
  kind,
  durationMs: 95_000,
  sizeBytes: 10_485_760,
});
const TEXT = { ...newText("t1", { color: "white", style: "plain", background: true }), x: 0.2, y: 0.3 };

// The fourth row's trim spans all 95 seconds, so it cuts nothing; the last shows that a real cut
// needs no export.
it.each<[Partial<StageItem>, boolean, string]>([
  [{ texts: [TEXT] }, true, "image video"],
  [{ texts: [TEXT] }, false, "image"],
  [{ muted: true }, true, "video"],
  [{ trim: { startMs: 0, endMs: 95_000 } }, true, ""],
  [{ trim: { startMs: 0, endMs: 30_000 } }, false, "video"],
])("after %j, with export %s, makes new files of: %s", (patch, exportOn, changed) => {
  // The video stands first on purpose: the expected "image video" proves that photos are moved
  // ahead.
  const assets = [asset("video"), asset("gif"), asset("image")];
  const items = new Map(assets.map(({ id }) => [id, { ...EMPTY_ITEM, ...patch }]));
  expect(
    changedAssets(assets, items, exportOn)
      .map(({ id }) => id)
      .join(" "),
  ).toBe(changed);
});

it("tells a photo's place, and what a video is going to weigh", () => {
  const place = { index: 1, total: 3 };
  const cut = { ...EMPTY_ITEM, trim: { startMs: 0, endMs: 30_000 } };
  expect(infoChipText(asset("image"), place, EMPTY_ITEM, true)).toBe("2/3 · 10.0\u00a0MB");
  expect(infoChipText(asset("video"), place, EMPTY_ITEM, true)).toBe("1:35 · 10.0\u00a0MB");
  // 30 of 95 seconds of 10 MB is about 3.16, shown as 3.2.
  expect(infoChipText(asset("video"), place, cut, true)).toBe("0:30 · ≈3.2\u00a0MB");
});

// Unmirrored, the text at 0.2, 0.3 of the crop lies at 0.16, 0.32 of the source. Turned, that is
// 0.68, 0.16, and within the turned crop 0.7, 0.2.
it.each([
  [false, 0.7, 0.2],
  [true, 0.3, 0.8],
])("turns a cropped picture with its text, and keeps the same part (mirrored: %s)", (flipped, x, y) => {
  const edits: ImageEdits = { ...NO_EDITS, flipped, crop: { x: 0.1, y: 0.2, width: 0.3, height: 0.4 } };
  const item = { ...EMPTY_ITEM, edits, texts: [TEXT] };
  const { texts } = withEdits(item, turnedOnce(edits), { width: 400, height: 300 });
  expect(texts).toMatchObject([{ x: expect.closeTo(x), y: expect.closeTo(y) }]);
});
