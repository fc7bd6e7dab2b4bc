import { createHash } from "node:crypto";
import { readdirSync, readFileSync } from "node:fs";
import { join } from "node:path";
import { defineConfig, mergeConfig, type Plugin, type UserConfig } from "vite";
import { VitePWA } from "vite-plugin-pwa";
import { createOutsideRoutes } from "./server/outsideRoutes.ts";
import { SHARE_PATH } from "./src/platform/serverPaths.ts";
import { appConfig } from "./tools/appConfig.ts";
import { TOOL_PAGE_FOLDERS } from "./tools/builds.ts";
import { firstScript } from "./tools/firstScript.ts";
import { assetFileNames } from "./tools/keptOnUse.ts";
import { leftOutOfRelease } from "./tools/leftOutOfRelease.ts";
import { pdfInOlderBrowsers } from "./tools/pdfInOlderBrowsers.ts";

// On a busy machine every build would print a table of its slow plugins.
const CHECKS = { pluginTimings: false };

/**
 * On a phone's line each file costs half a second, however small it is. So each step of a start is one file with all that
 * it imports, and what two of them need stands in the first. A file runs whole whichever part is asked for: these modules,
 * and all that they import, mustn't do anything by themselves. src/main.ts, which does, stands alone.
 */
const FILES = [
  { name: "boot", test: /vite\/preload-helper|\/src\/shell\/boot\/startApp\.ts$/ },
  { name: "home", test: /\/src\/routes\/(_layout|index)\.tsx$/ },
  { name: "intro", test: /\/src\/routes\/intro\.tsx$/ },
  { name: "conversation", test: /\/src\/routes\/conversation\/\[id\]\.tsx$/ },
];

/** Some web hosts leave out what begins with "_", as the routes with a parameter would. */
const sanitizeFileName = (name: string) => name.replace(/[^\w./-]+/g, "_").replace(/^_+/, "");

const checksum = (file: string) =>
  `sha256-${createHash("sha256").update(readFileSync(file)).digest("base64")}`;

const installable = () =>
  VitePWA({
    strategies: "injectManifest",
    srcDir: "src",
    filename: "sw.ts",
    injectRegister: false,
    includeManifestIcons: false,
    injectManifest: {
      globPatterns: ["index.html", "**/*.{js,css,wasm,woff,woff2,svg,png,icc,bcmap,pfb}"],
      rollupFormat: "iife",
    },
    integration: {
      // The service worker has a build of its own, which inherits only the constants.
      configureCustomSWViteBuild: (config) => void Object.assign(config, { logLevel: "warn" }),
      // The service worker keeps only what fits its checksum. It knows the page by another sign: see `isOwn`.
      beforeBuildServiceWorker({ injectManifest, outDir }) {
        const withChecksum = <Entry extends { url: string }>(entry: Entry) =>
          entry.url === "index.html" ? entry : { ...entry, integrity: checksum(join(outDir, entry.url)) };
        injectManifest.manifestTransforms = [(entries) => ({ manifest: entries.map(withChecksum) })];
      },
    },
    // Without its cookie, a login at a proxy refuses the manifest too, and the app can't be installed.
    useCredentials: true,
    manifest: {
      id: "/",
      name: "Orvelline",
      short_name: "Orvelline",
      description: "A private notebook, shaped like a chat with yourself.",
      start_url: "/",
      display: "standalone",
      background_color: "#F7F2E8",
      theme_color: "#F7F2E8",
      share_target: {
        action: SHARE_PATH,
        method: "POST",
        enctype: "multipart/form-data",
        // Any type, so that the app itself can say what it doesn't take.
        params: { title: "title", text: "text", url: "url", files: [{ name: "files", accept: ["*/*"] }] },
      },
      icons: [
        { src: "/icons/icon-192.png", sizes: "192x192", type: "image/png" },
        { src: "/icons/icon-512.png", sizes: "512x512", type: "image/png" },
        { src: "/icons/icon-maskable-512.png", sizes: "512x512", type: "image/png", purpose: "maskable" },
      ],
    },
  });

const outsideRoutes = (): Plugin => ({
  name: "outside-routes",
  configureServer: ({ middlewares }) => void middlewares.use(createOutsideRoutes()),
});

/**
 * Has Chromium compile the conversation's functions while their file loads, not one by one as the first conversation
 * opens. Behind the line that the build adds last, the comment would do nothing.
 */
const compiledAhead = (): Plugin => ({
  name: "compiled-ahead",
  apply: "build",
  generateBundle: {
    order: "post",
    handler(_options, bundle) {
      for (const file of Object.values(bundle))
        if (file.type === "chunk" && file.name === "conversation")
          file.code = `//# allFunctionsCalledOnLoad\n${file.code}`;
    },
  },
});

/** The licences ask to stand in every copy that is handed out. Nobody needs them offline. */
const notice = (): Plugin => ({
  name: "notice",
  apply: "build",
  generateBundle() {
    this.emitFile({ type: "asset", fileName: "NOTICE.txt", source: readFileSync("NOTICE") });
  },
});

const toolPages = () =>
  TOOL_PAGE_FOLDERS.flatMap((folder) => readdirSync(folder).map((name) => `${folder}/${name}`)).filter(
    (file) => file.endsWith(".html"),
  );

export default defineConfig(({ command, mode }) => {
  const instrumented = mode === "instrumented";
  const releaseChecks = () => (mode === "production" ? [leftOutOfRelease()] : []);
  return mergeConfig(appConfig(mode !== "production"), {
    logLevel: command === "build" ? "warn" : "info",
    plugins: [
      installable(),
      firstScript(),
      pdfInOlderBrowsers(),
      compiledAhead(),
      notice(),
      outsideRoutes(),
      ...releaseChecks(),
    ],
    worker: { plugins: releaseChecks, rolldownOptions: { checks: CHECKS, output: { assetFileNames } } },
    build: {
      // The oldest that the README names. The build tool's own list moves on with its versions.
      target: ["ios16.4", "safari16.4", "firefox115", "chrome110"],
      // The server's policy allows no fonts or scripts as data addresses.
      assetsInlineLimit: 0,
      chunkSizeWarningLimit: 1000,
      reportCompressedSize: false,
      rolldownOptions: {
        input: ["index.html", ...(instrumented ? toolPages() : [])],
        checks: CHECKS,
        // The domain is pure rules, so a chunk takes only those that it uses, constants made by a call included.
        treeshake: { moduleSideEffects: [{ test: /\/src\/domain\//, sideEffects: false }] },
        output: { assetFileNames, sanitizeFileName, codeSplitting: { groups: FILES } },
      },
    },
  } satisfies UserConfig);
});
