import { expect, it } from "vitest";
import { manipulateImage } from "@/platform/files/manipulateImage";
import { holdFile, readFile } from "@/platform/files/pageFiles";
import { drawPhoto } from "@/testing/mediaFiles";
import { type ImageEdits, NO_EDITS, planActions } from "./imageEdits";
import { renderAvatarSquare } from "./renderImage";

/** The corners clockwise from the top left: "r" where the test photo's red half lies, else "-". */
async function cornersOf(picture: Blob | null): Promise<string> {
  const context = new OffscreenCanvas(8, 8).getContext("2d") as OffscreenCanvasRenderingContext2D;
  context.drawImage(await createImageBitmap(picture as Blob), 0, 0, 8, 8);
  const at = (x: number, y: number) => ((context.getImageData(x, y, 1, 1).data[0] ?? 0) > 128 ? "r" : "-");
  return at(0, 0) + at(7, 0) + at(7, 7) + at(0, 7);
}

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
  const square = await renderAvatarSquare(photo, { x: 0.5, y: 0.05, width: 0.5, height: 0.375 }, 512);
  expect(square).toMatchObject({ width: 512, height: 512, name: "IMG_1.jpg", mimeType: "image/jpeg" });
  expect(await cornersOf(await readFile(square.uri))).toBe("rrrr");
});
