import type { Theme } from "./theme";

export type ControlAppearance = "glass" | "filled" | "plain" | "inverted";
export type ControlTone = "accent" | "danger";

export function isTinted(theme: Theme): boolean {
  return theme.controlStyle === "tinted";
}

/** Under the tinted style a glass control becomes a filled one, unless its tone is "danger". */
export function styledAppearance(
  theme: Theme,
  appearance: ControlAppearance,
  tone: ControlTone = "accent",
): ControlAppearance {
  return isTinted(theme) && appearance === "glass" && tone !== "danger" ? "filled" : appearance;
}

/** The colour of a glyph on a control's plate, given the one that it has under the glass style. */
export function controlGlyphColor(theme: Theme, color: string): string {
  return isTinted(theme) ? theme.colors.textOnAccent : color;
}
