/*
 * Checks the frame of the tools' surface and the width of its menu as plain numbers. Each row
 * changes a few inputs of one open state and names only the parts of the result that matter to it.
 */
import { expect, it } from "vitest";
import { type MorphInputs, morphToolsGeometry, toolsSizes } from "./morphGeometry";

const at = (x: number, y: number) => ({ x, y, size: 38 });
const OPEN: MorphInputs = {
  origin: at(16, 450),
  progress: 1,
  keyboardHeight: 300,
  keyboardFraction: 0.5,
  menuWidth: 320,
  menuHeight: 400,
  windowWidth: 400,
  windowHeight: 800,
  topInset: 50,
};

// Open, the button's bottom is 488 and the overlap 300 * 0.5 = 150, so the top is 488 + 150 - 400
// = 238. The very high button leaves room for only 80, so the least height of 800 * 0.3 = 240 wins
// and the top goes negative.
it.each<[string, Partial<MorphInputs>, object]>([
  ["open", {}, { left: 16, top: 238, width: 320, height: 400, radius: 30, menuOpacity: 1 }],
  ["closed", { progress: -1 }, { left: 16, top: 450, width: 38, height: 38, radius: 19, menuOpacity: 0 }],
  ["halfway", { progress: 0.5 }, { top: 344, width: 179, height: 219, radius: 24.5, menuOpacity: 1 }],
  ["wider than the window", { menuWidth: 500 }, { left: 8, width: 384 }],
  ["from a button at the right", { origin: at(350, 450) }, { left: 72 }],
  ["short of room", { keyboardHeight: 0, origin: at(16, 300) }, { top: 58, height: 280 }],
  ["from a very high button", { keyboardHeight: 0, origin: at(16, 100) }, { top: -102, height: 240 }],
])("places the surface %s", (_, changed, frame) => {
  expect(morphToolsGeometry({ ...OPEN, ...changed })).toMatchObject(frame);
});

// The wider menu starts above 1.3, not at it. At 380 the window's width less 32 is the limit.
it.each([
  [400, 1.3, 320],
  [400, 1.4, 360],
  [380, 1.4, 348],
])("makes the menu of a window of %i at font scale %d %i wide", (width, scale, menuWidth) => {
  expect(toolsSizes({ width, height: 800 }, scale, 1).menuWidth).toBe(menuWidth);
});
