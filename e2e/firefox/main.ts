// `npm run firefox`. Playwright can't drive a stock Firefox, so this flow stands apart from the others.
import { mkdtempSync, rmSync } from "node:fs";
import { tmpdir } from "node:os";
import { join } from "node:path";
import { launch } from "puppeteer-core";
import { ensureBuilt } from "../../tools/builds.ts";
import { PHONE } from "../../tools/chromium.ts";
import { findProgram, installPackages, windowsPlaces } from "../../tools/programs.ts";
import { serve } from "../../tools/serve.ts";
import { runFlow, runHiddenPixelsFlow } from "./flow.ts";
import { STEP_LIMIT_MS } from "./tab.ts";
import { runZipFlow } from "./zipFlow.ts";

const setting = process.env.FIREFOX_PATH;
const findFirefox = () =>
  findProgram(
    setting,
    ["firefox-esr", "firefox", "firefox.exe"],
    ["/Applications/Firefox.app/Contents/MacOS/firefox", ...windowsPlaces("Mozilla Firefox/firefox.exe")],
  );

// A path that was set but leads nowhere is for the person to correct, so packages are installed
// only when nothing was set.
if (!findFirefox() && !setting) installPackages("Firefox", ["firefox-esr"]);
/**
 * Looked for again, as the installation may have just added it.
 */
const executablePath = findFirefox();
if (!executablePath) {
  console.error("Install Firefox and put it on PATH, or set FIREFOX_PATH to the browser's program file.");
  process.exit(1);
}

const server = await serve(await ensureBuilt("release"));
const instrumented = await serve(await ensureBuilt("instrumented"));
const downloads = mkdtempSync(join(tmpdir(), "orvelline-downloads-"));
/**
 * The settings of a call come last and so override common ones of the same name.
 */
const launchWith = (settings: Record<string, unknown>) =>
  launch({
    browser: "firefox",
    executablePath,
    defaultViewport: PHONE,
    timeout: STEP_LIMIT_MS,
    extraPrefsFirefox: {
      "intl.accept_languages": "en-US",
      // The browser would ask the person whether to keep the data, and its question would take the focus.
      "permissions.default.persistent-storage": 1,
      ...settings,
    },
  });
let browser = await launchWith({ "browser.download.folderList": 2, "browser.download.dir": downloads });
try {
  console.log(`In ${await browser.version()}:`);
  await runFlow(browser, server.origin);
  await runZipFlow(browser, instrumented.port, downloads);
  // Closed before the variable is given a new browser, since the block at the end closes just the
  // one it names by then. A new one is needed because preferences are passed at launch.
  await browser.close();
  browser = await launchWith({ "privacy.resistFingerprinting": true });
  await runHiddenPixelsFlow(browser, server.origin);
  console.log("The flow in Firefox passed.");
} finally {
  // This runs after a failed step too, which would otherwise leave the browser and the servers
  // running. The folder goes only after the browser has closed and can no longer write to it.
  await Promise.all([browser.close(), server.stop(), instrumented.stop()]);
  rmSync(downloads, { recursive: true, force: true });
}
