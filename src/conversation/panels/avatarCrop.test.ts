/*
 * Checks the crop geometry on a 400 × 300 photo, whose largest square is 300 pixels, or 0.75 of
 * the width and all of the height.
 */
import { expect, it } from "vitest";
import { avatarCropRect, avatarImageFrame, panAvatarCrop, START_CROP, zoomAvatarCrop } from "./avatarCrop";

const zoomed = (factor: number, crop = START_CROP) => zoomAvatarCrop(400, 300, crop, factor);
/**
 * The frame is 136 wide, so -68 is half a frame: at zoom 2 it moves the centre by 0.5 × 0.375, and
 * x goes from 0.3125 to 0.5.
 */
const panned = (dx: number, crop = START_CROP) => panAvatarCrop(400, 300, crop, dx, 0, 136);

it.each([
  ["at first", START_CROP, [0.125, 0, 0.75, 1]],
  ["zoomed", zoomed(2), [0.3125, 0.25, 0.375, 0.5]],
  ["zoomed too far", zoomed(5), [0.40625, 0.375, 0.1875, 0.25]],
  ["dragged past the edge", panned(136), [0, 0, 0.75, 1]],
  ["dragged by half a frame", panned(-68, zoomed(2)), [0.5, 0.25, 0.375, 0.5]],
  ["zoomed out at the edge", zoomed(0.1, panned(-999, zoomed(4))), [0.25, 0, 0.75, 1]],
])("keeps the square inside the photo %s", (_, crop, rect) => {
  expect(Object.values(avatarCropRect(400, 300, crop))).toEqual(rect);
});

it("draws the photo so that the square fills the frame", () => {
  expect(avatarImageFrame(400, 300, zoomed(2), 150)).toEqual({
    width: 400,
    height: 300,
    left: -125,
    top: -75,
  });
});
