import { diagnostics } from "@/diagnostics/diagnostics";
import { createStore, type Store } from "@/platform/store";
import type { LanguageId } from "./preferences";
import type { StringTable } from "./table";
import { en } from "./tables/en";

type LoadedTables = Readonly<Partial<Record<LanguageId, StringTable>>>;

const SOURCES: Partial<Record<LanguageId, () => Promise<StringTable>>> = {};

const loaded = createStore<LoadedTables>({ en });

/** The tables that have arrived. Only English is part of the first script. */
export const loadedTables: Store<LoadedTables> = loaded;

/** Fetches a table unless it is here. Never rejects: a failure is reported, and the next call asks again. */
export async function loadTable(language: LanguageId): Promise<void> {
  if (language === "en" || loaded.getSnapshot()[language]) return;
  try {
    const table = await SOURCES[language]?.();
    loaded.set({ ...loaded.getSnapshot(), [language]: table });
  } catch (error) {
    diagnostics.report("language_table_load_failed", error);
  }
}
