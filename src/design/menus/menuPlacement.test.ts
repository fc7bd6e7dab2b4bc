/*
 * Checks where the card goes in a phone-sized window. Each table row lists just the fields its
 * case is about, since `toMatchObject` ignores the others.
 */
import { expect, test } from "vitest";
import { placeMenu } from "./menuPlacement";

/**
 * Without a keyboard the card may reach from 47 + 8 = 55 to 844 - 34 - 8 = 802; a keyboard of 300
 * moves the lower limit to 536.
 */
const phone = { width: 390, height: 844, insets: { top: 47, bottom: 34 } };
const button = (x: number, y: number) => ({ x, y, width: 44, height: 44 });

test.each([
  ["below, right edges in line", button(330, 47), 274, 0, { left: 118, top: 95, origin: { x: 234, y: 0 } }],
  [
    "above when the keyboard is in the way",
    button(8, 480),
    174,
    300,
    { left: 8, top: 302, origin: { y: 174 } },
  ],
  ["on the keyboard when the anchor is behind it", button(8, 700), 174, 300, { top: 362 }],
  ["pinned and capped when too tall", button(8, 400), 900, 0, { top: 55, maxListHeight: 723 }],
  ["never capped under one row", button(8, 400), 900, 800, { maxListHeight: 50 }],
  ["below until it is measured", button(8, 790), null, 0, { top: 838 }],
])("the card stands %s", (_, anchor, height, keyboard, placement) => {
  expect(placeMenu(anchor, height, phone, keyboard)).toMatchObject(placement);
});

// The width becomes 250 - 16 = 234. Lining up the right edges would give left 10, which the right
// margin cuts to 8.
test("a narrow window narrows the card", () => {
  expect(placeMenu(button(200, 47), 100, { ...phone, width: 250 }, 0)).toMatchObject({ left: 8, width: 234 });
});
