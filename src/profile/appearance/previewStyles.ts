import type { StyleFragment } from "@/design/css";
import { scaledTextSize, TEXT_SIZE_SCALE } from "@/design/fonts/adaptTheme";
import { appFontFamily, appFontWeightInFamily, type FontWeight } from "@/design/fonts/appFonts";
import { SYSTEM_FONT_STACK } from "@/design/fonts/fontStack";
import type { TextStyle } from "@/design/theme/tokens";
import type { AppFont, TextSize } from "@/strings/preferences";

/** Draws a text in a font that need not be the applied one; in the system's while the files haven't loaded. */
export function previewFont(font: AppFont, weight: FontWeight, loaded: boolean): StyleFragment {
  const fontFamily = loaded ? appFontFamily(font, weight) : undefined;
  if (!fontFamily) return { fontFamily: SYSTEM_FONT_STACK, fontWeight: weight };
  return { fontFamily, fontWeight: appFontWeightInFamily(font) ? "normal" : weight };
}

/** Brings a style of the theme, which is scaled to the applied size, to the pending one. */
export function previewSize(style: TextStyle, applied: TextSize, pending: TextSize): StyleFragment {
  return scaledTextSize(style, TEXT_SIZE_SCALE[pending] / TEXT_SIZE_SCALE[applied]);
}
