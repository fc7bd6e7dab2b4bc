import { diagnostics } from "@/diagnostics/diagnostics";
import { createStore, type Store } from "@/lib/store";
import type { LanguageId } from "./preferences";
import type { StringTable } from "./table";
import { en } from "./tables/en";

type LoadedTables = Readonly<Partial<Record<LanguageId, StringTable>>>;

const SOURCES: Record<Exclude<LanguageId, "en">, () => Promise<StringTable>> = {
  pt: async () => (await import("./tables/pt")).pt,
  es: async () => (await import("./tables/es")).es,
  zh: async () => (await import("./tables/zh")).zh,
  ja: async () => (await import("./tables/ja")).ja,
  ru: async () => (await import("./tables/ru")).ru,
};

const loaded = createStore<LoadedTables>({ en });

/** The tables that have arrived. Only English is part of the first script. */
export const loadedTables: Store<LoadedTables> = loaded;

/** Fetches a table unless it is here. Never rejects: a failure is reported, and English stands in. */
export async function loadTable(language: LanguageId): Promise<void> {
  if (language === "en" || loaded.getSnapshot()[language]) return;
  try {
    const table = await SOURCES[language]();
    loaded.set({ ...loaded.getSnapshot(), [language]: table });
  } catch (error) {
    diagnostics.report("language_table_load_failed", error);
  }
}
