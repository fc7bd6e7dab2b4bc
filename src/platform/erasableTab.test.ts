import { afterEach, expect, it, vi } from "vitest";
import { askWhetherKept, erasableTab, windowKind } from "./erasableTab";

afterEach(() => void vi.unstubAllGlobals());

it.each([
  ["a tab on an iPhone", { standalone: false, gestures: true, display: "browser" }, "phoneTab"],
  ["an app on the Home Screen", { standalone: true, gestures: true, display: "standalone" }, "addedApp"],
  ["a tab of Safari on a Mac", { gestures: true, display: "browser" }, "macTab"],
  ["an app in the Dock", { gestures: true, display: "standalone" }, "addedApp"],
  ["a tab of any other browser", { display: "browser" }, "other"],
  ["an app installed from any other browser", { display: "standalone" }, "other"],
] as const)("knows %s", async (_, { display, ...has }, kind) => {
  const persisted = vi.fn(async () => false);
  vi.stubGlobal("navigator", {
    ...("standalone" in has && { standalone: has.standalone }),
    storage: { persisted },
  });
  if ("gestures" in has) vi.stubGlobal("GestureEvent", class {});
  vi.stubGlobal("matchMedia", (query: string) => ({ matches: query === `(display-mode: ${display})` }));
  expect(windowKind()).toBe(kind);

  await askWhetherKept();
  expect(erasableTab.getSnapshot()).toBe(kind.endsWith("Tab") ? kind : null);
  persisted.mockResolvedValue(true);
  await askWhetherKept();
  expect(erasableTab.getSnapshot()).toBeNull();
});
