/*
 * Gives each kind of window its own globals, then checks both how it is classified and whether it
 * is reported as erasable, before and after the browser promises to keep the data.
 */
import { afterEach, expect, it, vi } from "vitest";
import { askWhetherKept, erasableTab, windowKind } from "./erasableTab";

afterEach(() => void vi.unstubAllGlobals());

const serviceWorker = {};
/**
 * The mark lands just before the closing bracket, so "; wv" yields the "; wv)" that the code looks
 * for.
 */
const onAndroid = (mark = "") => ({
  serviceWorker,
  userAgent: `Mozilla/5.0 (Linux; Android 10; K${mark}) AppleWebKit/537.36 (KHTML, like Gecko)`,
});

// Each row holds a name, what `navigator` has, words for the window's other globals, and the
// expected kind. A missing `standalone` differs from false, which alone stands for a phone's tab.
it.each([
  ["a tab on an iPhone", { standalone: false, serviceWorker }, "", "phoneTab"],
  ["an app on the Home Screen", { standalone: true, serviceWorker }, "standalone", "addedApp"],
  ["a link opened inside an app on an iPhone", { standalone: false }, "", "insideApp"],
  ["a tab of Safari on a Mac", { serviceWorker }, "gestures", "macTab"],
  ["an app in the Dock", { serviceWorker }, "gestures standalone", "addedApp"],
  ["a link opened inside an app on Android", onAndroid("; wv"), "", "insideApp"],
  ["a tab on Android", onAndroid(), "", "other"],
  ["a browser without service workers", {}, "", "other"],
  ["an app installed from any other browser", onAndroid(), "standalone", "other"],
])("knows %s", async (_, has, window, kind) => {
  const persisted = vi.fn(async () => false);
  vi.stubGlobal("navigator", { ...has, storage: { persisted } });
  if (window.includes("gestures")) vi.stubGlobal("GestureEvent", class {});
  vi.stubGlobal("matchMedia", (query: string) => ({
    matches: window.includes("standalone") && query === "(display-mode: standalone)",
  }));
  expect(windowKind()).toBe(kind);

  await askWhetherKept();
  expect(erasableTab.getSnapshot()).toBe(kind === "addedApp" || kind === "other" ? null : kind);
  persisted.mockResolvedValue(true);
  await askWhetherKept();
  // The promise ends the warning for both tabs, but not inside another app, where kept notes still
  // can't be found.
  expect(erasableTab.getSnapshot()).toBe(kind === "insideApp" ? kind : null);
});
