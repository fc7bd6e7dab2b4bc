import type { Store } from "@/lib/store";
import { deviceLocales, setDocumentLanguage } from "@/platform/locale";
import { languageOfTag, tagForPreference, tagOfTexts } from "./languageTag";
import { loadedTables, loadTable } from "./loadedTables";
import {
  LANGUAGE_IDS,
  type LanguagePreference,
  readLanguagePreference,
  writeLanguagePreference,
} from "./preferences";
import type { StringTable } from "./table";
import { en } from "./tables/en";

export interface AppLanguage {
  /** The BCP 47 tag for formatting dates, times, numbers and sizes. */
  readonly tag: string;
  readonly preference: LanguagePreference;
  readonly setPreference: (preference: LanguagePreference) => void;
  readonly strings: StringTable;
}

const subscribers = new Set<() => void>();
let lastAnswer: AppLanguage | null = null;

/** The table of a tag, always the same instance. English stands in while that table hasn't been loaded. */
export function stringsForLanguageTag(tag?: string | null): StringTable {
  return loadedTables.getSnapshot()[languageOfTag(tag)] ?? en;
}

/** Chinese and Japanese are drawn in the system font: the fonts on offer lack their glyphs. */
export function scriptUsesSystemFont(tag: string): boolean {
  const language = languageOfTag(tag);
  return language === "zh" || language === "ja";
}

/** The language of this moment, read afresh; the same record for as long as nothing in it changes. */
export function currentAppLanguage(): AppLanguage {
  const preference = readLanguagePreference();
  const tag = tagForPreference(preference, deviceLocales());
  const strings = stringsForLanguageTag(tag);
  if (lastAnswer?.preference !== preference || lastAnswer.tag !== tag || lastAnswer.strings !== strings) {
    lastAnswer = { tag, preference, setPreference: setAppLanguage, strings };
  }
  return lastAnswer;
}

/** Stores the choice and notifies every subscriber before it returns. If the write fails, the language stays. */
export function setAppLanguage(preference: LanguagePreference): void {
  writeLanguagePreference(preference);
  void loadLanguageInForce();
  for (const subscriber of [...subscribers]) subscriber();
}

/** Changes with the preference, and when a table arrives after it was chosen. */
export const appLanguage: Store<AppLanguage> = {
  getSnapshot: currentAppLanguage,
  subscribe(subscriber) {
    subscribers.add(subscriber);
    const stopWaitingForTables = loadedTables.subscribe(subscriber);
    return () => {
      subscribers.delete(subscriber);
      stopWaitingForTables();
    };
  },
};

/** To await before the first draw: marks the document with the language of its texts and fetches their table. Never rejects. */
export function loadLanguageInForce(): Promise<void> {
  const { tag } = currentAppLanguage();
  setDocumentLanguage(tagOfTexts(tag));
  return loadTable(languageOfTag(tag));
}

/** To call right after the first paint, so that a change of language needn't wait. Never rejects. */
export async function loadOtherLanguages(): Promise<void> {
  await Promise.all(LANGUAGE_IDS.map(loadTable));
}
