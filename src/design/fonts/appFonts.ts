import type { FontSource } from "@/platform/fonts";
import { type AppFont, DEVICE_FONT_IDS, type DeviceFontId } from "@/strings/preferences";
import { fontSources } from "./fontFiles";

export type FontWeight = "400" | "500" | "600";

/** Font files by the name under which they are loaded, which is also their family name. */
export type FontAssets = Record<string, readonly FontSource[]>;

type AssetFontId = Exclude<AppFont, DeviceFontId | "system">;
type Face = readonly [loadName: string, fileWeight: number];

interface AssetFont {
  label: string;
  folder: string;
  faces: Record<FontWeight, Face>;
}

function threeWeights(name: string): AssetFont["faces"] {
  return {
    400: [`${name}_400Regular`, 400],
    500: [`${name}_500Medium`, 500],
    600: [`${name}_600SemiBold`, 600],
  };
}

const ATKINSON_REGULAR: Face = ["AtkinsonHyperlegible_400Regular", 400];

const ASSET_FONTS: Record<AssetFontId, AssetFont> = {
  inter: { label: "Inter", folder: "inter", faces: threeWeights("Inter") },
  lora: { label: "Lora", folder: "lora", faces: threeWeights("Lora") },
  atkinson: {
    label: "Atkinson Hyperlegible",
    folder: "atkinson-hyperlegible",
    faces: { 400: ATKINSON_REGULAR, 500: ATKINSON_REGULAR, 600: ["AtkinsonHyperlegible_700Bold", 700] },
  },
  mono: { label: "JetBrains Mono", folder: "jetbrains-mono", faces: threeWeights("JetBrainsMono") },
};

const DEVICE_FONTS: Record<DeviceFontId, { label: string; family: string; platform: "ios" | "android" }> = {
  "dev-avenir": { label: "Avenir Next", family: "Avenir Next", platform: "ios" },
  "dev-georgia": { label: "Georgia", family: "Georgia", platform: "ios" },
  "dev-palatino": { label: "Palatino", family: "Palatino", platform: "ios" },
  "dev-optima": { label: "Optima", family: "Optima", platform: "ios" },
  "dev-gillsans": { label: "Gill Sans", family: "Gill Sans", platform: "ios" },
  "dev-helvetica": { label: "Helvetica Neue", family: "Helvetica Neue", platform: "ios" },
  "dev-menlo": { label: "Menlo", family: "Menlo", platform: "ios" },
  "dev-baskerville": { label: "Baskerville", family: "Baskerville", platform: "ios" },
  "dev-sans": { label: "Sans", family: "sans-serif", platform: "android" },
  "dev-condensed": { label: "Condensed", family: "sans-serif-condensed", platform: "android" },
  "dev-serif": { label: "Serif", family: "serif", platform: "android" },
  "dev-monospace": { label: "Monospace", family: "monospace", platform: "android" },
  "dev-casual": { label: "Casual", family: "casual", platform: "android" },
  "dev-cursive": { label: "Cursive", family: "cursive", platform: "android" },
};

/** The device fonts that the settings offer. */
export const DEVICE_APP_FONTS: readonly AppFont[] = DEVICE_FONT_IDS.filter(
  (id) => DEVICE_FONTS[id].platform === "android",
);

/** All the choices that the settings offer, in their order. */
export const APP_FONTS: readonly AppFont[] = [
  "system",
  "inter",
  "lora",
  "atkinson",
  "mono",
  ...DEVICE_APP_FONTS,
];

/** Whether the family name chooses the weight, so that whoever names the family sets the weight "normal". */
export function appFontWeightInFamily(font: AppFont): font is AssetFontId {
  return Object.hasOwn(ASSET_FONTS, font);
}

/** The font's own name. The system font has none: callers show a text of their own for it. */
export function appFontLabel(font: Exclude<AppFont, "system">): string {
  return appFontWeightInFamily(font) ? ASSET_FONTS[font].label : DEVICE_FONTS[font].label;
}

/** The family that a text style names for this font and weight; none for the system font. */
export function appFontFamily(font: AppFont, weight: FontWeight = "400"): string | undefined {
  if (font === "system") return undefined;
  return appFontWeightInFamily(font) ? ASSET_FONTS[font].faces[weight][0] : DEVICE_FONTS[font].family;
}

/** The files to load for this choice; none for the system font and the device fonts. */
export function appFontAssets(font: AppFont): FontAssets {
  if (!appFontWeightInFamily(font)) return {};
  const { folder, faces } = ASSET_FONTS[font];
  // Every family also knows the heavy file, so that a bold word inside a text isn't a smeared regular one.
  const bold = fontSources(folder, faces[600][1], "600 900");
  return Object.fromEntries(
    Object.values(faces).map(([name, fileWeight]) => [
      name,
      [...fontSources(folder, fileWeight, "100 500"), ...bold],
    ]),
  );
}
