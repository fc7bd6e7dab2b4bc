import { LANGUAGE_IDS, type LanguageId, type LanguagePreference } from "./preferences";

const TAGS: Record<LanguageId, string> = {
  pt: "pt-BR",
  en: "en",
  es: "es",
  zh: "zh-Hans",
  ja: "ja",
  ru: "ru",
};

/** The tag of a choice. "system" keeps the device's region and script, so dates are written as at home. */
export function tagForPreference(preference: LanguagePreference, deviceTags: readonly string[]): string {
  return preference === "system" ? deviceTags[0] || "en" : TAGS[preference];
}

/** The interface language that serves a tag; English for every language without a table. */
export function languageOfTag(tag?: string | null): LanguageId {
  const lowered = tag?.toLowerCase() ?? "";
  return LANGUAGE_IDS.find((id) => lowered.startsWith(id)) ?? "en";
}

/** The tag of the texts themselves: the same, or English for a language without a table. */
export function tagOfTexts(tag: string): string {
  const language = languageOfTag(tag);
  return tag.toLowerCase().startsWith(language) ? tag : TAGS[language];
}
