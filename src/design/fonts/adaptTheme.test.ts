/*
 * Checks how a theme's text styles take on a font and a text size, and which files each font
 * needs.
 */
import { expect, test } from "vitest";
import { lightTheme } from "../theme/theme";
import { withAppFont, withTextSize } from "./adaptTheme";
import { APP_FONTS, appFontAssets } from "./appFonts";

test("a theme with nothing to adapt stays the same object", () => {
  // `toBe` compares identity, so an equal copy would fail.
  expect(withAppFont(lightTheme, "inter", false)).toBe(lightTheme);
  expect(withAppFont(lightTheme, "system", true)).toBe(lightTheme);
  expect(withTextSize(lightTheme, "medium")).toBe(lightTheme);
});

test.each([
  ["atkinson", { fontFamily: "AtkinsonHyperlegible_700Bold" }],
  ["mono", { fontFamily: "JetBrainsMono_600SemiBold" }],
  ["dev-serif", { fontFamily: "serif", fontWeight: "600" }],
  ["dev-georgia", { fontFamily: "Georgia", fontWeight: "600" }],
] as const)("a title in %s names %o", (font, named) => {
  // `toStrictEqual` also rejects a `fontWeight` that is present but undefined.
  expect(withAppFont(lightTheme, font, true).type.title).toStrictEqual({
    fontSize: 20,
    lineHeight: 25,
    ...named,
  });
});

// A font size of 17, for instance, times 0.92 is 15.64, which rounds to 15.5 in halves.
test.each([
  ["small", "body", 15.5, 20],
  ["small", "largeTitle", 31.5, 38],
  ["large", "body", 19, 25],
  ["large", "caption", 12.5, 15],
  ["large", "emojiOne", 71.5, 87],
] as const)("%s %s is %d / %d", (textSize, style, fontSize, lineHeight) => {
  expect(withTextSize(lightTheme, textSize).type[style]).toMatchObject({ fontSize, lineHeight });
});

test("only the four bundled families have files, and each has one for every weight", () => {
  const assets = APP_FONTS.map((font) => Object.values(appFontAssets(font)));
  // Atkinson has two entries because its weights 400 and 500 share one load name.
  expect(assets.map((faces) => faces.length)).toEqual([0, 3, 3, 2, 3, 0, 0, 0, 0, 0, 0]);
  for (const sources of assets.flat()) expect(new Set(sources.map(({ weight }) => weight)).size).toBe(2);
});
