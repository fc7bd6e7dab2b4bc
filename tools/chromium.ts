import { findProgram, windowsPlaces } from "./programs.ts";

const NAMES = ["chromium", "chromium-browser", "google-chrome", "google-chrome-stable", "chrome.exe"];
const USUAL_PLACES = [
  "/Applications/Chromium.app/Contents/MacOS/Chromium",
  "/Applications/Google Chrome.app/Contents/MacOS/Google Chrome",
  ...windowsPlaces("Google/Chrome/Application/chrome.exe"),
];

/** The browser that tests and benchmarks drive: the setting `CHROMIUM_PATH`, else the first one on PATH. */
export function findChromium(): string | undefined {
  return findProgram(process.env.CHROMIUM_PATH, NAMES, USUAL_PLACES);
}

export const PHONE = { width: 390, height: 844 };

export function launchOptions() {
  return {
    executablePath: findChromium(),
    // The last one gives scripts the function `gc`.
    args: ["--disable-quic", "--disable-background-networking", "--js-flags=--expose-gc"],
  };
}
