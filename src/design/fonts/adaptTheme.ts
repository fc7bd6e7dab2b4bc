import type { AppFont, TextSize } from "@/strings/preferences";
import type { Theme } from "../theme/theme";
import type { TextStyle } from "../theme/tokens";
import { appFontFamily, appFontWeightInFamily } from "./appFonts";

export const TEXT_SIZE_SCALE: Record<TextSize, number> = { small: 0.92, medium: 1, large: 1.12 };

function withTextStyles(theme: Theme, adapt: (style: TextStyle) => TextStyle): Theme {
  const styles = Object.entries(theme.type).map(([name, style]) => [name, adapt(style)]);
  return { ...theme, type: Object.fromEntries(styles) };
}

/** The theme with text styles that name the font; the theme itself while the font isn't ready. */
export function withAppFont(theme: Theme, font: AppFont, ready: boolean): Theme {
  if (font === "system" || !ready) return theme;
  return withTextStyles(theme, (style) => {
    const { fontWeight, ...weightless } = style;
    return {
      ...(appFontWeightInFamily(font) ? weightless : style),
      fontFamily: appFontFamily(font, fontWeight),
    };
  });
}

/** A style's sizes times a factor: the font size in halves, the line height whole. */
export function scaledTextSize({ fontSize, lineHeight }: TextStyle, scale: number) {
  return { fontSize: Math.round(fontSize * scale * 2) / 2, lineHeight: Math.round(lineHeight * scale) };
}

/** The theme with its text styles in the chosen size. */
export function withTextSize(theme: Theme, textSize: TextSize): Theme {
  const scale = TEXT_SIZE_SCALE[textSize];
  if (scale === 1) return theme;
  return withTextStyles(theme, (style) => ({ ...style, ...scaledTextSize(style, scale) }));
}
