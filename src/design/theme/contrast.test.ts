/*
 * Checks by the contrast ratio of WCAG that inks are legible on their plates in both themes. One
 * test walks a table of role pairs; the other asks `buttonLook` for the foreground of a button and
 * measures it against the plate under it. Both collect the failing cases and compare the whole
 * list, so a failure names them all at once.
 */
import { describe, expect, test } from "vitest";
import { buttonLook } from "../controls/buttonLook";
import { mixOpaque, rgbOf } from "./color";
import type { ColorRole } from "./colorRoles";
import { darkTheme, lightTheme, type Theme } from "./theme";

/**
 * The least ratios of WCAG level AA: this one for text of normal size, the next for large text and
 * graphics.
 */
const TEXT = 4.5;
const GLYPH = 3;

/**
 * Relative luminance, from 0 for black to 1 for white. `rgbOf` drops the alpha, so an ink has to
 * be opaque.
 */
function luminance(color: string): number {
  const [red = 0, green = 0, blue = 0] = rgbOf(color)
    .map((channel) => channel / 255)
    .map((value) => (value <= 0.04045 ? value / 12.92 : ((value + 0.055) / 1.055) ** 2.4));
  return 0.2126 * red + 0.7152 * green + 0.0722 * blue;
}

/** A translucent plate is taken as it shows on the screen's background. */
function contrast({ colors }: Theme, ink: ColorRole, plate: ColorRole): number {
  // Reads 0.10 from "rgba(52, 36, 20, 0.10)"; a hex colour doesn't match and counts as opaque.
  const alpha = Number(/^rgba.* ([\d.]+)\)$/.exec(colors[plate])?.[1] ?? 1);
  const levels = [luminance(colors[ink]), luminance(mixOpaque(colors.background, colors[plate], alpha))];
  // From 1 to 21, whichever of the two is lighter.
  return (Math.max(...levels) + 0.05) / (Math.min(...levels) + 0.05);
}

const SURFACES: ColorRole[] = ["background", "surface", "surfaceElevated"];
const BUBBLES: ColorRole[] = ["bubbleSecondary", "bubbleResource", "bubblePreview"];

const PAIRS: [inks: ColorRole[], plates: ColorRole[], least: number][] = [
  [
    ["textPrimary", "textSecondary", "accentText"],
    [...SURFACES, ...BUBBLES, "surfacePressed", "fieldFill", "accentSoft"],
    TEXT,
  ],
  [["accent", "danger"], SURFACES, TEXT],
  [["textOnAccent"], ["accentFill"], TEXT],
  [["textOnBubbleOwn", "textOnBubbleOwnSecondary"], ["bubblePrimary"], TEXT],
  [["markerText"], ["markerFill"], TEXT],
  [["mentionText"], ["mentionFill"], TEXT],
  [["onMarker"], ["marker"], TEXT],
  [["accent", "danger"], [...SURFACES, ...BUBBLES, "accentSoft", "surfacePressed"], GLYPH],
  [["tintPin", "tintFavorite", "tintMedia", "tintInfo", "tintAction", "border"], SURFACES, GLYPH],
  [["tintPin"], ["tintPinSoft"], GLYPH],
  [["tintFavorite"], ["tintFavoriteSoft"], GLYPH],
  [["tintMedia"], ["tintMediaSoft"], GLYPH],
  [["tintInfo"], ["tintInfoSoft"], GLYPH],
];

/** What the palette doesn't allow. Text there takes `accentText`. */
const KNOWN_MISSES = { light: ["accent on surface"], dark: [] };

describe.each([lightTheme, darkTheme])("in the $mode theme", (base) => {
  test("text and glyphs are legible on what they stand on", () => {
    const misses = PAIRS.flatMap(([inks, plates, least]) =>
      inks.flatMap((ink) =>
        plates.filter((plate) => contrast(base, ink, plate) < least).map((plate) => `${ink} on ${plate}`),
      ),
    );
    // The match is exact, so a pair that becomes legible has to leave the known misses too.
    // `accent` on the light `surface` reaches about 4.2: it fails the row for text but passes the
    // one for glyphs, and so is listed once.
    expect(misses).toEqual(KNOWN_MISSES[base.mode]);
  });

  const requests = (["glass", "filled", "plain", "inverted"] as const).flatMap((appearance) =>
    (["accent", "danger"] as const).flatMap((tone) =>
      [false, true].flatMap((titled) =>
        [false, true].map((inPill) => ({ appearance, tone, titled, inPill })),
      ),
    ),
  );

  test.each(["glass", "tinted"] as const)("every %s button is legible on its plate", (controlStyle) => {
    const theme = { ...base, controlStyle };
    const glass = controlStyle === "tinted" ? "accentFill" : "surfaceElevated";
    const misses = requests.filter((request) => {
      const { appearance, foreground } = buttonLook(theme, request);
      // Looked up by the appearance that comes back, not by the one requested. A plain button has
      // no plate, so what lies behind it counts: the pill or the screen.
      const plates = {
        glass,
        filled: "accentFill",
        inverted: "textOnAccent",
        plain: request.inPill ? glass : "background",
      } as const;
      return contrast(theme, foreground, plates[appearance]) < (request.titled ? TEXT : GLYPH);
    });
    expect(misses).toEqual([]);
  });
});
