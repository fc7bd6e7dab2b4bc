/*
 * Puts icon path data into the source of the symbol table: the transform finds each call by its
 * text, takes the quoted name and reads that icon's SVG from the installed package.
 */
import { readFileSync } from "node:fs";
import { createRequire } from "node:module";
import type { Plugin } from "vite";

function outlineOf(icon: string): string {
  // The weight is what follows the last hyphen: "arrow-left-bold" is looked up in the folder
  // "bold", under its full name.
  const weight = icon.slice(icon.lastIndexOf("-") + 1);
  const file = createRequire(import.meta.url).resolve(`@phosphor-icons/core/${weight}/${icon}.svg`);
  const [path, ...others] = readFileSync(file, "utf8").matchAll(/ d="([^"]+)"/g);
  if (!path || others.length > 0) throw new Error(`The icon "${icon}" isn't a single path.`);
  return path[1] as string;
}

/** Replaces each `outline("name-weight")` in the table of symbols by that icon's path, so that only those ship. */
export function iconOutlines(): Plugin {
  return {
    name: "icon-outlines",
    enforce: "pre",
    transform: {
      filter: { id: /\/design\/icons\/symbolPaths\.ts$/ },
      handler: (code) => ({
        code: code.replace(/\boutline\("([^"]+)"\)/g, (_call, icon) => JSON.stringify(outlineOf(icon))),
        map: null,
      }),
    },
  };
}
