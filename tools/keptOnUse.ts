/**
 * Files that few people need, and that would make the first visit several times larger. The service worker
 * keeps each of them once it has been asked for. Import them with `?url`.
 */
const KEPT_ON_USE = [/@fontsource\/noto-/, /pdfjs-dist\/(cmaps|standard_fonts)\//];

/** Where the build puts a file; src/sw.ts knows the ones above by their folder. */
export function assetFileNames({ originalFileNames }: { originalFileNames: string[] }): string {
  const onUse = originalFileNames.some((source) => KEPT_ON_USE.some((pattern) => pattern.test(source)));
  return `assets/${onUse ? "on-use/" : ""}[name]-[hash][extname]`;
}
