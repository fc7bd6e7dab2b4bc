import { existsSync, readdirSync, readFileSync } from "node:fs";
import { posix } from "node:path";
import { expect, it } from "vitest";

/** A file or folder that stands alone in backticks, in a link or in a picture's address. Only a build makes "dist/". */
const NAMES = /[`("](?!dist\/)([\w./[\]-]+(?:\.(?:tsx?|js|css|jsonc|md|png)|\/))[`)"]/g;

const documents = readdirSync("docs").flatMap((name) => (name.endsWith(".md") ? `docs/${name}` : []));

it.each(["README.md", ...documents])("finds each file that %s names", (page) => {
  const folders = new Set([".", posix.dirname(page)]);
  const missing: string[] = [];
  for (const [, name = ""] of readFileSync(page, "utf8").matchAll(NAMES)) {
    const path = [...folders].map((folder) => posix.join(folder, name)).find(existsSync);
    if (path) folders.add(name.endsWith("/") ? path : posix.dirname(path));
    else missing.push(name);
  }
  expect(missing, "neither in the project's folder nor in one that the page names before").toEqual([]);
});
