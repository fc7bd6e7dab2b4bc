import { useSyncExternalStore } from "react";
import { type AppLanguage, appLanguage } from "./language";
import { type WebStringTable, webStringsForLanguageTag } from "./web";

/** The current language and its texts; the caller is drawn again when the language changes. */
export function useAppLanguage(): AppLanguage {
  return useSyncExternalStore(appLanguage.subscribe, appLanguage.getSnapshot);
}

/** The texts that only the web needs, in the current language. */
export function useWebStrings(): WebStringTable {
  return webStringsForLanguageTag(useAppLanguage().tag);
}
