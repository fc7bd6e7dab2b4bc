/*
 * Decides from two strings, a file's path and the source it imports, whether that import goes in a
 * permitted direction. The order of one table carries the rule: a folder's place in it sets what
 * it may reach, and its entry can take folders away or forbid React. wrongImports reads the real
 * files and puts each import it finds to importAdvice, where the first check that applies gives
 * the answer.
 */
import { readdirSync, readFileSync } from "node:fs";
import { posix } from "node:path";

interface Layer {
  folder: string;
  /** Earlier folders that it may not import all the same. */
  without?: string[];
  /** It runs in a worker or in Node too. */
  noReact?: true;
}

const DATA = ["database", "repositories"];
const DATA_ENTRIES = ["repositories/client", "database/portable"];

/** The folders of `src/`, from the bottom up. Each may import those before it. */
const LAYERS: Layer[] = [
  { folder: "lib" },
  { folder: "domain", noReact: true },
  { folder: "platform", without: ["domain"], noReact: true },
  { folder: "diagnostics" },
  { folder: "strings" },
  { folder: "database", without: ["diagnostics", "strings"], noReact: true },
  { folder: "repositories", without: ["diagnostics", "strings"], noReact: true },
  { folder: "design", without: DATA },
  { folder: "surfaces", without: DATA },
  { folder: "drafts" },
  { folder: "shell" },
  { folder: "message" },
  { folder: "media" },
  { folder: "composer" },
  { folder: "conversation" },
  { folder: "storage" },
  { folder: "profile" },
  { folder: "home" },
  { folder: "onboarding" },
  { folder: "testing" },
  { folder: "labs" },
  { folder: "routes", without: ["testing"] },
];

/**
 * Hooks are told by name: "@/lib/useStore" and "./useStore" match, "@/lib/user" doesn't for want
 * of a capital after "use", nor does the package "react-router".
 */
const isReact = (source: string) => /^(react(-dom)?(\/|$)|(@\/lib|\.)\/use[A-Z])/.test(source);

/** Why `file` (a path below `src/`) may not import `source`, and what to do instead; null if it may. */
export function importAdvice(file: string, source: string): string | null {
  const folder = file.split("/")[0] as string;
  if (folder === "testing" || file.includes(".test.")) {
    return /(^|\/)labs\//.test(source) && !["labs", "routes"].includes(folder)
      ? "Tests and their helpers borrow nothing from src/labs/. Move what both need to src/testing/."
      : null;
  }
  // A file right in src/, such as "main.ts", has no layer: the index is -1, and the checks that
  // need a layer pass it by.
  const index = LAYERS.findIndex((layer) => layer.folder === folder);
  const layer = LAYERS[index];
  if (!layer && file.includes("/")) return `Give src/${folder}/ its place in tools/layers.ts.`;

  // Comes before the next two checks, which would let "./useStore" and "react" through.
  if (layer?.noReact && isReact(source)) {
    return `src/${folder}/ runs without React. Put the hook beside the screen that uses it.`;
  }
  // From "domain/rule.ts", "../home/list" joins to "home/list", whose first part isn't "domain".
  if (layer && source.startsWith(".")) {
    return posix.join(posix.dirname(file), source).split("/")[0] === folder
      ? null
      : `From src/${folder}/, name another folder as @/folder, so that the direction of the import can be checked.`;
  }
  if (!source.startsWith("@/")) return null;

  const path = source.slice(2);
  const target = path.split("/")[0] as string;
  if (target === folder || file === "worker.ts") return null;
  // For "platform", at index 2, this leaves "lib" alone, since "domain" is taken away. Without a
  // layer, the slice is the whole table.
  const allowed = LAYERS.slice(0, layer ? index : undefined)
    .map((earlier) => earlier.folder)
    .filter((earlier) => !layer?.without?.includes(earlier));
  if (!allowed.includes(target)) {
    const what = allowed.length > 0 ? `only ${allowed.join("/, ")}/` : "nothing of ours";
    return `src/${folder}/ may import ${what}. Move what it needs down into src/${folder}/, or let the upper folder hand it in.`;
  }
  if (target === "domain" && path !== "domain") return "src/domain/ has one entry: import from @/domain.";
  if (DATA.includes(target) && !DATA.includes(folder) && !DATA_ENTRIES.includes(path)) {
    return "The data is reached through @/repositories/client and @/database/portable only. Export what you need from there.";
  }
  return null;
}

/**
 * Re-exports, imports for side effects and import() count too.
 */
const IMPORT = /(?:\bfrom |\bimport |\bimport\(\s*)"([^"]+)"/g;

/** One line for each import under `sources` that points the wrong way. */
export function wrongImports(sources: string): string[] {
  return readdirSync(sources, { recursive: true, encoding: "utf8" })
    .map((file) => file.replaceAll("\\", "/"))
    .filter((file) => /\.tsx?$/.test(file))
    .flatMap((file) =>
      [...readFileSync(`${sources}/${file}`, "utf8").matchAll(IMPORT)].flatMap(([, source]) => {
        const advice = importAdvice(file, source as string);
        return advice ? [`src/${file} imports "${source}": ${advice}`] : [];
      }),
    );
}
