import { gzipSync } from "node:zlib";
import type { Plugin, Rolldown } from "vite";

const BUDGET_BYTES = 250_000;

/** What every start needs before it can draw the home. */
const START_MODULES = ["/src/main.ts", "/src/routes/_layout.tsx", "/src/routes/index.tsx"];

function startChunks(bundle: Rolldown.OutputBundle): Set<Rolldown.OutputChunk> {
  const chunks = Object.values(bundle).filter((file) => file.type === "chunk");
  const found = new Set(
    chunks.filter((chunk) => chunk.moduleIds.some((id) => START_MODULES.some((end) => id.endsWith(end)))),
  );
  for (const chunk of found) {
    for (const name of chunk.imports) {
      const imported = bundle[name];
      if (imported?.type === "chunk") found.add(imported);
    }
  }
  return found;
}

/**
 * Has the page fetch all the script of a start at once, not each part when the one before it has run; and says
 * so when that script has outgrown its budget.
 */
export function firstScript(): Plugin {
  return {
    name: "first-script",
    apply: "build",
    transformIndexHtml(html, { bundle, path }) {
      if (!bundle || path !== "/index.html") return;
      const later = [...startChunks(bundle)].filter(({ fileName }) => !html.includes(fileName));
      return later.map(({ fileName }) => ({
        tag: "link",
        attrs: { rel: "modulepreload", crossorigin: true, href: `/${fileName}` },
        injectTo: "head" as const,
      }));
    },
    generateBundle(_options, bundle) {
      const bytes = [...startChunks(bundle)].reduce((sum, chunk) => sum + gzipSync(chunk.code).length, 0);
      if (bytes <= BUDGET_BYTES) return;
      const weight = `The first script weighs ${Math.round(bytes / 1000)} kB compressed`;
      this.warn(`${weight}, more than its ${BUDGET_BYTES / 1000} kB. Load something later.`);
    },
  };
}
