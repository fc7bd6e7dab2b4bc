/**
 * Answers locales from a shared object and records the document language there.
 */
export const localeStandIn = { tags: [] as string[], documentLanguage: "" };

export const deviceLocales = (): readonly string[] => localeStandIn.tags;

export function setDocumentLanguage(tag: string): void {
  localeStandIn.documentLanguage = tag;
}
