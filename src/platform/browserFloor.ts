/**
 * Whether the browser is at least Safari 16.4, Firefox 115 or Chromium 110, by the youngest things that the app's code
 * needs. Nothing here may use syntax that an older one can't parse.
 */
export function isRecentBrowser(): boolean {
  try {
    // biome-ignore lint/complexity/useRegexLiterals: as a literal it would fail the whole script
    return new RegExp("(?<!a)b").test("b") && "toSorted" in Array.prototype;
  } catch {
    return false;
  }
}
