import { size } from "../theme/tokens";

export type ControlSize = "regular" | "composer";

/** The diameter of a round control's body and the size of its glyph. */
export function controlMetrics(controlSize: ControlSize): { diameter: number; glyph: number } {
  return controlSize === "composer"
    ? { diameter: size.composerAction, glyph: size.icon.md }
    : { diameter: size.touchMin, glyph: 22 };
}
