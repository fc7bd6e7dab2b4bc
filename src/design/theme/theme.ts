/*
 * Assembles a theme from the design tokens and one of the colour records. The light and the dark
 * theme are built once, when the module loads, and share the same token objects; they differ only
 * in mode, colours and shadows. `themeOfScheme` returns one of these two constants, so the same
 * scheme gives the same object each time.
 */
import type { ControlStyle } from "@/strings/preferences";
import { darkColors, lightColors, type ThemeColors } from "./colorRoles";
import {
  motion,
  opacity,
  radius,
  size,
  spacing,
  stroke,
  type TextStyle,
  type TextStyleName,
  typeScale,
  typography,
} from "./tokens";

export type ThemeMode = "light" | "dark";

export interface Theme {
  readonly mode: ThemeMode;
  readonly colors: ThemeColors;
  /**
   * Wider than `typeof typography`, so that other fonts and sizes fit in.
   */
  readonly type: Readonly<Record<TextStyleName, TextStyle>>;
  readonly typeScale: typeof typeScale;
  readonly spacing: typeof spacing;
  readonly size: typeof size;
  readonly radius: typeof radius;
  readonly stroke: typeof stroke;
  readonly opacity: typeof opacity;
  /** `float` casts its shadow downwards, `sheet` upwards. */
  readonly elevation: { readonly float: string; readonly sheet: string };
  readonly motion: typeof motion;
  /** Only the provider's theme has one; anything but "tinted" behaves as "glass". */
  readonly controlStyle?: ControlStyle;
}

function elevationShadows(mode: ThemeMode): Theme["elevation"] {
  if (mode === "light") {
    return {
      float: "0 1px 2px rgba(17, 17, 17, 0.05), 0 6px 18px rgba(17, 17, 17, 0.07)",
      sheet: "0 -1px 2px rgba(17, 17, 17, 0.05), 0 -8px 28px rgba(17, 17, 17, 0.08)",
    };
  }
  // A faint light line inside the top edge, which is the same whether the shadow falls down or up.
  const litEdge = "inset 0 1px 0 rgba(255, 255, 255, 0.07)";
  return {
    float: `0 1px 2px rgba(0, 0, 0, 0.35), 0 6px 16px rgba(0, 0, 0, 0.3), ${litEdge}`,
    sheet: `0 -1px 3px rgba(0, 0, 0, 0.4), 0 -8px 28px rgba(0, 0, 0, 0.35), ${litEdge}`,
  };
}

/**
 * Leaves `controlStyle` out, so `isTinted` is false for both base themes.
 */
function baseTheme(mode: ThemeMode, colors: ThemeColors): Theme {
  const elevation = elevationShadows(mode);
  return {
    mode,
    colors,
    type: typography,
    typeScale,
    spacing,
    size,
    radius,
    stroke,
    opacity,
    elevation,
    motion,
  };
}

export const lightTheme = baseTheme("light", lightColors);
export const darkTheme = baseTheme("dark", darkColors);

/** The base theme of a colour scheme; light when there is none. */
export function themeOfScheme(scheme: ThemeMode | null | undefined): Theme {
  return scheme === "dark" ? darkTheme : lightTheme;
}
