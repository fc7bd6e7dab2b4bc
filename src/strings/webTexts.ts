import { constantTable } from "./constantTable";
import { languageOfTag } from "./languageTag";
import type { LanguageId } from "./preferences";

/** Gives a group of texts for a language tag, always the same instance for the same language. */
export type WebTexts<Key extends string> = (tag?: string | null) => Readonly<Record<Key, string>>;

/**
 * Defines texts that only the web needs, each in all six languages. A feature keeps its own in a file under
 * `web/`, so that they load with it.
 */
export function webTexts<Key extends string>(texts: Record<Key, Record<LanguageId, string>>): WebTexts<Key> {
  const tables: Partial<Record<LanguageId, Readonly<Record<Key, string>>>> = {};
  return (tag) => {
    const language = languageOfTag(tag);
    const keys = Object.keys(texts) as Key[];
    tables[language] ??= constantTable(
      Object.fromEntries(keys.map((key) => [key, texts[key][language]])) as Record<Key, string>,
    );
    return tables[language];
  };
}
