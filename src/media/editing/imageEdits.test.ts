/*
 * Checks the geometry of picture edits with worked numbers: rounding a crop to pixels, dragging
 * it, centring it, fitting it into a box, and carrying strokes between two sets of edits. Nothing
 * is rendered. `near` rounds to six places where floating-point error would spoil an exact
 * comparison.
 */
import { expect, it } from "vitest";
import {
  type CropRect,
  centeredCrop,
  fittedSize,
  moveCrop,
  NO_EDITS,
  planActions,
  resizeCrop,
} from "./imageEdits";
import { remapStrokes, type StrokePoint, strokePath } from "./strokes";

const PHOTO = { width: 4000, height: 3000 };
const rect = (x: number, y: number, width: number, height: number): CropRect => ({ x, y, width, height });
const near = (values: object) => Object.values(values).map((value) => Number(value.toFixed(6)));
const stroke = (...points: StrokePoint[]) => ({ color: "red", width: 0.012, points });

it("keeps a rounded crop inside the picture", () => {
  // The left edge, 250.5, rounds up to 251, which leaves 749 of the 1000 pixels; a width rounded
  // up to 750 would end outside.
  const [step] = planActions(1000, 10, { ...NO_EDITS, crop: rect(0.2505, 0, 0.7495, 1) });
  expect(step).toEqual({ crop: { originX: 251, originY: 0, width: 749, height: 10 } });
});

it("holds a dragged crop inside the picture, and at a tenth of it or more", () => {
  const crop = rect(0.2, 0.2, 0.5, 0.5);
  expect(near(resizeCrop(crop, "br", -0.9, -0.9))).toEqual([0.2, 0.2, 0.1, 0.1]);
  expect(near(resizeCrop(crop, "tl", -1, -1))).toEqual([0, 0, 0.7, 0.7]);
  // The right edge stops at 1, so the width grows to 0.8, while the top edge stops a tenth above
  // the bottom one: 0.7 - 0.1 = 0.6.
  expect(near(resizeCrop(crop, "tr", 1, 1))).toEqual([0.2, 0.6, 0.8, 0.1]);
  expect(near(moveCrop(crop, 0.9, -0.7))).toEqual([0.5, 0, 0.5, 0.5]);
});

it("centres the largest crop of a shape", () => {
  expect(centeredCrop(4000, 3000, 1)).toEqual(rect(0.125, 0, 0.75, 1));
  expect(centeredCrop(1000, 1000, 2)).toEqual(rect(0, 0.25, 1, 0.5));
});

it("fits the turned or cropped picture into a box", () => {
  const box = { width: 300, height: 300 };
  const cropped = { ...NO_EDITS, crop: rect(0, 0, 0.5, 0.5) };
  expect(fittedSize(PHOTO, { ...NO_EDITS, rotation: 90 }, box, true)).toMatchObject({
    width: 225,
    height: 300,
  });
  // The crop measures 2000 by 1500, so the width decides: 300 / 2000 = 0.15.
  expect(fittedSize(PHOTO, cropped, box, true)).toMatchObject({ width: 300, height: 225, scale: 0.15 });
  expect(fittedSize(PHOTO, cropped, { width: -5, height: 300 }, false)).toMatchObject({ width: 0, scale: 0 });
});

it("carries a stroke into other edits and back, as thick on the picture as it was", () => {
  const drawn = [stroke([0.2, 0.3])];
  const figures = ([first]: typeof drawn | ReturnType<typeof remapStrokes>) =>
    near([first?.width, ...(first?.points[0] ?? [])]);
  // The line is 0.012 * 4000 = 48 pixels thick, and the turned picture is 3000 wide: 48 / 3000 =
  // 0.016.
  expect(figures(remapStrokes(drawn, NO_EDITS, { ...NO_EDITS, rotation: 90 }, PHOTO))).toEqual([
    0.016, 0.7, 0.2,
  ]);
  const edits = { rotation: 270, flipped: true, crop: rect(0.1, 0.2, 0.3, 0.4) } as const;
  const there = remapStrokes(drawn, NO_EDITS, edits, PHOTO);
  expect(figures(remapStrokes(there, edits, NO_EDITS, PHOTO))).toEqual([0.012, 0.2, 0.3]);
});

it("draws a tap as a dot, and a line through the middles", () => {
  expect(strokePath(stroke([0, 0]), 100, 100)).toBe("M0,0 L0.1,0.1");
  expect(strokePath(stroke([0, 0], [0.5, 0.5], [1, 0]), 100, 100)).toBe("M0,0 Q50,50 75,25 L100,0");
});
