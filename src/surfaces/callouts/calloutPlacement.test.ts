/*
 * Checks the placement arithmetic with plain numbers, without drawing anything: first the position
 * and arrow for anchors around a phone screen, then the card's width in narrow windows.
 */
import { expect, test } from "vitest";
import { placeCallout } from "./calloutPlacement";

const phone = { width: 390, height: 844, insets: { top: 47, bottom: 34 } };
const button = (x: number, y: number) => ({ x, y, width: 44, height: 44 });

// Centred: the anchor's middle is 195, so left is 195 − 144 = 51 and the arrow 195 − 51 − 8 = 136.
// At the right edge the arrow would be at 270 and is held at 288 − 16 − 22 = 250.
test.each([
  ["centred below", button(173, 100), 200, { left: 51, top: 153.6, below: true, arrowLeft: 136 }],
  ["inside the right edge", button(346, 100), 200, { left: 90, arrowLeft: 250 }],
  ["inside the left edge", button(0, 100), 200, { left: 12, arrowLeft: 22 }],
  ["above an anchor near the bottom", button(173, 700), 200, { top: 490.4, below: false }],
  ["under the top inset when too tall", button(173, 400), 600, { top: 59, below: false }],
])("the card stands %s", (_, anchor, height, placement) => {
  expect(placeCallout(anchor, height, phone, false)).toMatchObject(placement);
});

// A margin of 12 on both sides takes 24 off the window: 300 leaves 276, 220 leaves 196.
test.each([
  [390, true, 208],
  [300, false, 276],
  [220, true, 196],
])("in a window of %d (compact: %s) it is %d wide", (width, compact, cardWidth) => {
  expect(placeCallout(button(0, 0), null, { ...phone, width }, compact).width).toBe(cardWidth);
});
