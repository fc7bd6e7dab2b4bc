import type { Viewport } from "@/design/layers/viewport";
import { clamp } from "@/lib/clamp";

const GAP = 12;
const MENU_PADDING = 12;

/** Where the preview's window and its menu of so many rows rest. */
export function previewGeometry({ width, height, insets }: Viewport, fontScale: number, menuRows: number) {
  const rowHeight = Math.round(48 * clamp(fontScale, 1, 1.6));
  const menuHeight = menuRows * rowHeight + MENU_PADDING;
  const clearTop = Math.max(insets.top, 24);
  const clearBottom = Math.max(insets.bottom, 16);
  const room = height - clearTop - clearBottom - 24;
  const windowWidth = Math.min(width - 32, 460);
  const windowHeight = Math.max(160, Math.min(0.56 * height, 590, room - menuHeight - GAP));
  const top = Math.max(clearTop + 8, (height - windowHeight - GAP - menuHeight) / 2);
  const left = (width - windowWidth) / 2;
  const menuTop = top + windowHeight + GAP;
  return {
    rowHeight,
    pane: { left, top, width: windowWidth, height: windowHeight },
    menu: {
      left,
      top: menuTop,
      width: Math.min(windowWidth, 300),
      // Where even the smallest window leaves too little, the menu scrolls.
      height: Math.min(menuHeight, height - clearBottom - menuTop),
    },
  };
}
