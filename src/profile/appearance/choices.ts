/*
 * Builds the lists of languages and fonts that the settings offer, with names, glyphs and captions
 * ready to draw.
 */
import {
  APP_FONTS,
  appFontAssets,
  appFontLabel,
  DEVICE_APP_FONTS,
  type FontAssets,
} from "@/design/fonts/appFonts";
import { type AppFont, LANGUAGE_IDS, type LanguageId, type LanguagePreference } from "@/strings/preferences";
import type { StringTable } from "@/strings/table";
import type { ListedChoice } from "./CardList";
import { previewFont } from "./previewStyles";

/** Each in its own script, so that one finds it from any other language. */
const LANGUAGES: Record<LanguageId, { glyph: string; name: string }> = {
  pt: { glyph: "🇧🇷", name: "Português" },
  en: { glyph: "🇺🇸", name: "English" },
  es: { glyph: "🇪🇸", name: "Español" },
  zh: { glyph: "🇨🇳", name: "中文" },
  ja: { glyph: "🇯🇵", name: "日本語" },
  ru: { glyph: "🇷🇺", name: "Русский" },
};

/**
 * Merged once, when the module loads, into a fresh object; if two fonts bring the same key, the
 * later one's entry stands.
 */
export const ALL_FONT_ASSETS: FontAssets = Object.assign({}, ...APP_FONTS.map(appFontAssets));

/**
 * The device's language comes first, and the others follow in the order of LANGUAGE_IDS. Their
 * names aren't translated, so they don't come from the string table.
 */
export function languageChoices({
  system,
  matchDeviceLanguage,
}: StringTable): ListedChoice<LanguagePreference>[] {
  return [
    { value: "system", glyph: "🌐", name: system, label: matchDeviceLanguage, caption: matchDeviceLanguage },
    ...LANGUAGE_IDS.map((value) => ({ value, ...LANGUAGES[value] })),
  ];
}

/**
 * The glyph is drawn in the font it stands for. Until the files have loaded, previewFont falls
 * back to the system's stack, so the list has to be built again once `fontsLoaded` changes.
 */
export function fontChoices(strings: StringTable, fontsLoaded: boolean): ListedChoice<AppFont>[] {
  return APP_FONTS.map((value) => ({
    value,
    glyph: "Aa",
    glyphStyle: previewFont(value, "600", fontsLoaded),
    name: value === "system" ? strings.fontSystem : appFontLabel(value),
    caption: DEVICE_APP_FONTS.includes(value) ? strings.fontDeviceGroup : undefined,
  }));
}
