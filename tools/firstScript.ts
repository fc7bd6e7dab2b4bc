import { gzipSync } from "node:zlib";
import type { Plugin, Rolldown } from "vite";
import { CONTENT_POLICY } from "../server/contentPolicy.ts";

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

const THEME_SCRIPT = '<script src="/theme.js">';
const THEME_SCRIPT_WITH_POLICY = `<script src="/theme.js" data-policy="${CONTENT_POLICY}">`;
const INTRO_MODULE = "/src/routes/intro.tsx";
const INTRO_PICTURE = "src/design/orvelline-mark.svg";

/** For public/theme.js, which makes them count on a first visit. */
function introLinks(bundle: Rolldown.OutputBundle): string {
  const files = Object.values(bundle);
  const chunks = files.filter((file) => file.type === "chunk");
  const intro = chunks.filter(({ moduleIds }) => moduleIds.some((id) => id.endsWith(INTRO_MODULE)));
  const styles = [...startChunks(bundle), ...intro].flatMap(({ viteMetadata }) => [
    ...(viteMetadata?.importedCss ?? []),
  ]);
  const pictures = files.filter(
    (file) => file.type === "asset" && file.originalFileNames.includes(INTRO_PICTURE),
  );
  // What is fetched in one way isn't taken for what is asked for in another.
  return [
    ...intro.map(({ fileName }) => `data-rel="modulepreload" crossorigin href="/${fileName}"`),
    ...styles.map((fileName) => `data-rel="preload" as="style" crossorigin href="/${fileName}"`),
    ...pictures.map(({ fileName }) => `data-rel="preload" as="image" href="/${fileName}"`),
  ]
    .map((attributes) => `<link ${attributes}>\n    `)
    .join("");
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
      // That script finds only what stands before it.
      if (!html.includes(THEME_SCRIPT))
        this.error(`index.html must hold this line: ${THEME_SCRIPT}</script>`);
      const later = [...startChunks(bundle)].filter(({ fileName }) => !html.includes(fileName));
      return {
        html: html.replace(THEME_SCRIPT, introLinks(bundle) + THEME_SCRIPT_WITH_POLICY),
        tags: later.map(({ fileName }) => ({
          tag: "link",
          attrs: { rel: "modulepreload", crossorigin: true, href: `/${fileName}` },
          injectTo: "head" as const,
        })),
      };
    },
    generateBundle(_options, bundle) {
      const bytes = [...startChunks(bundle)].reduce((sum, chunk) => sum + gzipSync(chunk.code).length, 0);
      if (bytes <= BUDGET_BYTES) return;
      const weight = `The first script weighs ${Math.round(bytes / 1000)} kB compressed`;
      this.warn(`${weight}, more than its ${BUDGET_BYTES / 1000} kB. Load something later.`);
    },
  };
}
