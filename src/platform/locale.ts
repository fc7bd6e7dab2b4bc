/** The user's language tags, the preferred one first; empty where the platform tells none. */
export function deviceLocales(): readonly string[] {
  return globalThis.navigator?.languages ?? [];
}

/** Screen readers choose their voice by it, and browsers the Chinese or Japanese shape of a glyph. */
export function setDocumentLanguage(tag: string): void {
  globalThis.document?.documentElement.setAttribute("lang", tag);
}
