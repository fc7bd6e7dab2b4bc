import { readdirSync } from "node:fs";
import { fileURLToPath } from "node:url";
import babel from "@rolldown/plugin-babel";
import react, { reactCompilerPreset } from "@vitejs/plugin-react";
import type { UserConfig } from "vite";
import { confinePdfStyles } from "./confinePdfStyles.ts";
import { iconOutlines } from "./iconOutlines.ts";

const DAY_MS = 86_400_000;
/** Not the moment, so that two builds of one day from the same sources are the same. */
const BUILD_DAY = Math.floor(Date.now() / DAY_MS) * DAY_MS;

const ROUTES = fileURLToPath(new URL("../src/routes", import.meta.url));

/** The service worker can't import the table of the screens: it would get the screens too. */
const screenPaths = () =>
  readdirSync(ROUTES, { recursive: true, encoding: "utf8" })
    .filter((file) => /^(?!_layout)[^.]+\.tsx$/.test(file))
    .map((file) => `/${file.replaceAll("\\", "/").replace(".tsx", "")}`);

/**
 * How the app's sources are compiled. The build and the tests share it: without the same compiler
 * settings, tests of stable identity would mislead.
 */
export function appConfig(development: boolean): UserConfig {
  // A function that the compiler gives up on would silently lose its memoisation.
  const compiler = reactCompilerPreset({ panicThreshold: "all_errors" });
  return {
    plugins: [iconOutlines(), react(), babel({ presets: [compiler] })],
    css: { postcss: { plugins: [confinePdfStyles] } },
    resolve: { alias: { "@": fileURLToPath(new URL("../src", import.meta.url)) } },
    define: {
      __DEVELOPMENT_BUILD__: JSON.stringify(development),
      __BUILD_DAY__: JSON.stringify(BUILD_DAY),
      __SCREEN_PATHS__: JSON.stringify(screenPaths()),
    },
    optimizeDeps: {
      // The package finds its WebAssembly beside its own file, which bundling ahead would move.
      exclude: ["@sqlite.org/sqlite-wasm"],
      // Named ahead, because a package discovered late reloads the page in the middle of a test.
      include: [
        "bidi-js",
        "fflate",
        "fontkit",
        "hash-wasm",
        "linebreak",
        "mediabunny",
        "pdfjs-dist/legacy/build/pdf.mjs",
        "pdfjs-dist/legacy/build/pdf.worker.mjs",
        "pdfjs-dist/legacy/web/pdf_viewer.mjs",
        "pdfkit",
        "pdfkit/output",
        "react",
        "react/compiler-runtime",
        "react/jsx-dev-runtime",
        "react-dom",
        "react-dom/client",
        "virtua",
        "@zip.js/zip.js/lib/zip-core-native.js",
      ],
    },
    // One bundle each: WebKit runs a worker's first module again when a lazy chunk imports from it.
    worker: { format: "es", rolldownOptions: { output: { codeSplitting: false } } },
  };
}
