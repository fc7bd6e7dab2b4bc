/**
 * Lets a test choose the device's locales and read back the document's language.
 */
export const fakeLocale = { tags: [] as string[], documentLanguage: "" };

export const deviceLocales = (): readonly string[] => fakeLocale.tags;

export function setDocumentLanguage(tag: string): void {
  fakeLocale.documentLanguage = tag;
}
