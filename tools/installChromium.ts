/*
 * Tries to install Chromium when none is found, and ends with status 1 if there still is none.
 */
import { findChromium } from "./chromium.ts";
import { installPackages } from "./programs.ts";

if (!findChromium() && !process.env.CHROMIUM_PATH)
  installPackages("Chromium", ["chromium", "fonts-noto-color-emoji"]);

if (!findChromium()) {
  console.error("Install Chromium and put it on PATH, or set CHROMIUM_PATH to the browser's program file.");
  process.exit(1);
}
