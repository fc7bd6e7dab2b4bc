/*
 * Checks that a lower-case hex colour is kept under black or white text, while upper-case hex and
 * unknown names fall back to the accent, whose text colour follows the theme's mode.
 */
import { expect, test } from "vitest";
import { darkTheme, lightTheme } from "@/design/theme/theme";
import { tagTone } from "./tagTone";

const [light, dark] = [lightTheme.colors, darkTheme.colors];

test.each([
  [lightTheme, "#ffff00", "#ffff00", "#000000"],
  [lightTheme, "#1659b6", "#1659b6", "#ffffff"],
  [lightTheme, "#FFFF00", light.accent, light.textOnAccent],
  [lightTheme, "mauve", light.accent, light.textOnAccent],
  [lightTheme, "paper", light.tintPin, light.textOnAccent],
  [darkTheme, "paper", dark.tintPin, dark.background],
  [darkTheme, "accent", dark.accent, dark.background],
])("the tone of a colour (%#)", (theme, color, bg, fg) => {
  expect(tagTone(theme, color)).toEqual({ bg, fg });
});
