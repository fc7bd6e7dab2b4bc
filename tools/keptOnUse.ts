import { createRequire } from "node:module";

/**
 * Fonts that few people need, and that would double the first visit. The service worker keeps each of them once it has
 * been asked for. Import them with `?url`.
 */
const KEPT_ON_USE = /@fontsource\/noto-sans-(jp|sc)\//;

/** The PDF reader asks for its files by their own names, so a folder with its version stands in for the hash. */
const PDF_READER_FILE = /pdfjs-dist\/(cmaps|standard_fonts|wasm|iccs|legacy\/web\/images)\//;
const PDF_READER_FOLDER = `pdf-${createRequire(import.meta.url)("pdfjs-dist/package.json").version}`;

/** Where the build puts a file; src/sw.ts knows the ones above by their folder. */
export function assetFileNames({ originalFileNames }: { originalFileNames: string[] }): string {
  const onUse = originalFileNames.some((source) => KEPT_ON_USE.test(source));
  const named = originalFileNames.some((source) => PDF_READER_FILE.test(source));
  return `assets/${onUse ? "on-use/" : ""}${named ? `${PDF_READER_FOLDER}/[name]` : "[name]-[hash]"}[extname]`;
}
