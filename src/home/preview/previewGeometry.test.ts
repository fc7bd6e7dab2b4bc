/*
 * Checks where the window and the menu rest as height, font scale and row count vary.
 */
import { expect, test } from "vitest";
import { previewGeometry } from "./previewGeometry";

// `pane` is top and height, but `menu` is top and bottom edge. In the last case the scale is held
// at 1.6, and 48 × 1.6 rounds to 77.
test.each([
  { height: 800, scale: 1, rows: 6, pane: [32, 424], menu: [468, 768], row: 48 },
  { height: 800, scale: 0.85, rows: 7, pane: [32, 376], menu: [420, 768], row: 48 },
  { height: 568, scale: 1, rows: 7, pane: [32, 160], menu: [204, 552], row: 48 },
  { height: 568, scale: 2, rows: 7, pane: [32, 160], menu: [204, 552], row: 77 },
])("$rows rows at scale $scale in a window $height high", ({ height, scale, rows, ...expected }) => {
  const viewport = { width: 390, height, insets: { top: 24, bottom: 16 } };
  const { pane, menu, rowHeight } = previewGeometry(viewport, scale, rows);
  expect({ pane: [pane.top, pane.height], menu: [menu.top, menu.top + menu.height], row: rowHeight }).toEqual(
    expected,
  );
});
