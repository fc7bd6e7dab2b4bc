import unicodeRanges from "@fontsource/inter/unicode.json";
import type { FontSource } from "@/platform/fonts";

const SCRIPTS = ["greek", "cyrillic", "latin-ext", "latin"] as const;

// Only the addresses are bundled; a file is fetched when its font is chosen.
const FILES = import.meta.glob<string>(
  [
    "/node_modules/@fontsource/{inter,lora,jetbrains-mono}/files/*-{latin,latin-ext,cyrillic,greek}-{400,500,600}-normal.woff2",
    "/node_modules/@fontsource/atkinson-hyperlegible/files/*-{latin,latin-ext}-{400,700}-normal.woff2",
  ],
  { eager: true, exhaustive: true, import: "default", query: "?url&no-inline" },
);

/** The files of one weight of a family, one for each script that it covers, to be drawn for `weight`. */
export function fontSources(family: string, fileWeight: number, weight: string): FontSource[] {
  return SCRIPTS.flatMap((script) => {
    const url =
      FILES[`/node_modules/@fontsource/${family}/files/${family}-${script}-${fileWeight}-normal.woff2`];
    return url ? [{ url, unicodeRange: unicodeRanges[script], weight }] : [];
  });
}
