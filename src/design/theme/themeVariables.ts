import { fontStack, MONOSPACE_FONT_STACK } from "../fonts/fontStack";
import { PRESS_SCALE, PRESSED_OPACITY } from "../press";
import { durations, easeMessage, easeOut } from "../timing";
import type { Theme } from "./theme";
import { controlGlyphColor, isTinted } from "./tinted";

export type CustomProperties = Record<`--${string}`, string>;

interface TokenRecord {
  readonly [name: string]: string | number | TokenRecord;
}

/** `--prefix-name` for every entry, nested records included; numbers get the unit. */
function variables(prefix: string, record: TokenRecord, unit = ""): CustomProperties {
  const result: CustomProperties = {};
  for (const [name, value] of Object.entries(record)) {
    if (typeof value === "object") Object.assign(result, variables(`${prefix}-${name}`, value, unit));
    else result[`--${prefix}-${name}`] = typeof value === "number" ? `${value}${unit}` : value;
  }
  return result;
}

/** The custom properties that differ between light and dark. */
export function modeVariables(theme: Theme): CustomProperties {
  const { colors } = theme;
  return {
    ...variables("color", colors),
    ...variables("shadow", theme.elevation),
    "--control-plate": isTinted(theme) ? colors.accentFill : colors.surfaceElevated,
    // A tinted control has the colour of the bubbles that scroll beneath it.
    "--control-ring": isTinted(theme) ? `0 0 0 1.5px ${colors.background}` : "0 0 transparent",
    "--control-glyph": controlGlyphColor(theme, colors.accent),
  };
}

function typeVariables(theme: Theme): CustomProperties {
  const styles = Object.entries(theme.type).map(([name, style]) => [
    name,
    {
      size: style.fontSize,
      line: style.lineHeight,
      weight: style.fontWeight ?? "normal",
      family: fontStack(style.fontFamily),
    },
  ]);
  return variables("type", Object.fromEntries(styles), "px");
}

/** Every token as a custom property: stylesheets read these, and the records stay the only source. */
export function themeVariables(theme: Theme): CustomProperties {
  return {
    ...modeVariables(theme),
    ...typeVariables(theme),
    ...variables("typeScale", theme.typeScale),
    ...variables("spacing", theme.spacing, "px"),
    ...variables("size", theme.size, "px"),
    ...variables("radius", theme.radius, "px"),
    ...variables("stroke", theme.stroke, "px"),
    ...variables("opacity", theme.opacity),
    ...variables("motion", theme.motion, "ms"),
    ...variables("duration", durations, "ms"),
    ...variables("ease", { out: easeOut.css, message: easeMessage.css }),
    ...variables("press", { opacity: PRESSED_OPACITY, scale: PRESS_SCALE }),
    "--font-monospace": MONOSPACE_FONT_STACK,
  };
}
