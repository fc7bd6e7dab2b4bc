/*
 * Runs the rendering steps on generated photos and reads the resulting pixels back. The photo has
 * a red half and another half without red, so the corners tell how it was turned, mirrored and
 * cut. The tests go from the bare steps through the avatar square to whole saved files, the last
 * one checking that strokes land where the editor showed them.
 */
import { expect, it } from "vitest";
import { manipulateImage } from "@/platform/files/manipulateImage";
import { holdFile, readFile } from "@/platform/files/pageFiles";
import { drawPhoto } from "@/testing/mediaFiles";
import { type ImageEdits, NO_EDITS, planActions } from "./imageEdits";
import { drawingOf } from "./picture/flatten";
import { renderAvatarSquare, renderEditedImage } from "./renderImage";
import { remapStrokes } from "./strokes";

/** The corners clockwise from the top left: "r" where the test photo's red half lies, else "-". */
async function cornersOf(picture: Blob | null): Promise<string> {
  // The picture is squeezed into 8×8 pixels whatever its shape, so the four corners are always at
  // 0 and 7.
  const context = new OffscreenCanvas(8, 8).getContext("2d") as OffscreenCanvasRenderingContext2D;
  context.drawImage(await createImageBitmap(picture as Blob), 0, 0, 8, 8);
  // Halfway up the channel is the limit, so small shifts from scaling or JPEG don't change the
  // letter.
  const at = (x: number, y: number) => ((context.getImageData(x, y, 1, 1).data[0] ?? 0) > 128 ? "r" : "-");
  return at(0, 0) + at(7, 0) + at(7, 7) + at(0, 7);
}

// In the third case the mirror brings the red half to the right. The crop then keeps 0.75 × 40 =
// 30 by 0.5 × 30 = 15 pixels from x = 10 on, so only the two right corners are red. Cropping
// before mirroring would keep a different part.
it.each<[Partial<ImageEdits>, string]>([
  [{ rotation: 90 }, "30×40 rr--"],
  [{ rotation: 270, flipped: true }, "30×40 --rr"],
  [{ flipped: true, crop: { x: 0.25, y: 0, width: 0.75, height: 0.5 } }, "30×15 -rr-"],
])("turns, then mirrors, then crops: %j", async (edits, result) => {
  const photo = await drawPhoto({ width: 40, height: 30 });
  const steps = planActions(40, 30, { ...NO_EDITS, ...edits });
  const { content, width, height } = await manipulateImage(photo, steps, { type: "image/png" });
  expect(`${width}×${height} ${await cornersOf(content)}`).toBe(result);
});

it("cuts an avatar from a phone's photo as it is shown, upright", async () => {
  const uri = holdFile(await drawPhoto({ width: 400, height: 300, turned: true }), "a.jpg");
  const photo = { uri, width: 300, height: 400, name: "IMG_1.JPEG" };
  // On the upright 300×400 picture the crop is 150×150 pixels, from (150, 20) to (300, 170). It is
  // scaled up to 512, and it must lie wholly in the red half.
  const square = await renderAvatarSquare(photo, { x: 0.5, y: 0.05, width: 0.5, height: 0.375 }, 512);
  expect(square).toMatchObject({ width: 512, height: 512, name: "IMG_1.jpg", mimeType: "image/jpeg" });
  expect(await cornersOf(await readFile(square.uri))).toBe("rrrr");
});

const DOT = { color: "#00FF00", width: 0.024, points: [[0.3, 0.4]] } as const;

async function saved(photo: Blob, edits: ImageEdits, strokes: Parameters<typeof remapStrokes>[0]) {
  const source = { uri: holdFile(photo, "a"), mimeType: "image/heic", displayName: "IMG_42.HEIC" };
  return renderEditedImage(source, edits, drawingOf({ edits, strokes, labels: [] }));
}

it("keeps every pixel of a turned photo, and 2048 of one that is drawn on", async () => {
  const photo = await drawPhoto({ width: 4000, height: 3000 });
  const file = { name: "IMG_42.jpg", mimeType: "image/jpeg" };
  // The longer side is brought to 2048: the scale is 2048 / 4000 = 0.512, and 3000 × 0.512 = 1536.
  // The HEIC name and type become JPEG, as only PNG keeps its format.
  expect(await saved(photo, NO_EDITS, [DOT])).toMatchObject({ ...file, width: 2048, height: 1536 });
  // Without strokes no limit applies, so the turn merely swaps the sides.
  expect(await saved(photo, { ...NO_EDITS, rotation: 90 }, [])).toMatchObject({
    ...file,
    width: 3000,
    height: 4000,
  });
  await expect(saved(new Blob(["no picture"]), NO_EDITS, [DOT])).rejects.toThrow();
});

it.each([false, true])(
  "saves the picture and its strokes where they were shown (flagged: %s)",
  async (turned) => {
    const edits: ImageEdits = {
      rotation: 90,
      flipped: true,
      crop: { x: 0.1, y: 0.2, width: 0.7, height: 0.6 },
    };
    const source = turned ? { width: 300, height: 400 } : { width: 400, height: 300 };
    // Of the photo's two halves, the first spot lies in the red one and the second in the other.
    const spots = { ...DOT, points: [[0.45, 0.45], [0.55, 0.55], ...DOT.points] } as const;
    // Both are remapped as the editor does it, but only the dot is drawn. The probes just say
    // where to look in the saved file.
    const [dot, probes] = remapStrokes([DOT, spots], NO_EDITS, edits, source);
    const file = await saved(await drawPhoto({ width: 400, height: 300, turned }), edits, dot ? [dot] : []);
    const context = new OffscreenCanvas(file.width, file.height).getContext(
      "2d",
    ) as OffscreenCanvasRenderingContext2D;
    context.drawImage(await createImageBitmap((await readFile(file.uri)) as Blob), 0, 0);
    const colors = probes?.points.map(([x, y]) => {
      const pixel = context.getImageData(x * file.width, y * file.height, 1, 1).data.slice(0, 3);
      // Each channel becomes 0 or 1, so pure green reads "010" even after JPEG has altered it a
      // little.
      return [...pixel].map((channel) => Number(channel > 128)).join("");
    });
    // In the order of the points: the red half, the other half, and the green dot, which is the
    // third probe.
    expect(colors).toEqual(["100", "011", "010"]);
  },
);
