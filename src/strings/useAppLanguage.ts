import { useSyncExternalStore } from "react";
import { type AppLanguage, appLanguage } from "./language";
import { type WebStringTable, webStringsForLanguageTag } from "./web";
import type { WebTexts } from "./webTexts";

/** The current language and its texts; the caller is drawn again when the language changes. */
export function useAppLanguage(): AppLanguage {
  return useSyncExternalStore(appLanguage.subscribe, appLanguage.getSnapshot);
}

/** The texts that only the web needs, in the current language. */
export function useWebStrings(): WebStringTable {
  return webStringsForLanguageTag(useAppLanguage().tag);
}

/** A feature's own web texts, in the current language. */
export function useWebTexts<Key extends string>(texts: WebTexts<Key>): Readonly<Record<Key, string>> {
  return texts(useAppLanguage().tag);
}
