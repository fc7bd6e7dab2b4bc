/** A browser hands on whatever the system calls its language, such as "C", and `Intl` throws at that. */
function isLanguageTag(tag: string): boolean {
  try {
    return Intl.getCanonicalLocales(tag).length > 0;
  } catch {
    return false;
  }
}

/** The user's language tags, the preferred one first; empty where the platform names none. */
export function deviceLocales(): readonly string[] {
  return globalThis.navigator?.languages?.filter(isLanguageTag) ?? [];
}

/** Screen readers choose their voice by it, and browsers the Chinese or Japanese shape of a glyph. */
export function setDocumentLanguage(tag: string): void {
  globalThis.document?.documentElement.setAttribute("lang", tag);
}
