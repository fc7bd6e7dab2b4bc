/*
 * Runs dropFailedWorker against stubbed browser globals and checks whether it unregisters the
 * worker.
 */
import { expect, test, vi } from "vitest";
import { dropFailedWorker } from "./appUpdate";

/**
 * The one combination that leads to a drop; each row below overrides at most one field of it.
 */
const failed = { state: "activated", controller: null, readable: false };

test.each([
  ["that didn't serve the page from a full disk", {}, true],
  ["that a reload went past", { readable: true }, false],
  ["that served the page", { controller: {} }, false],
  ["that only begins", { state: "activating" }, false],
])("whether the start of a page drops a worker %s", async (_, given, drops) => {
  const { state, controller, readable } = { ...failed, ...given };
  const unregister = vi.fn(async () => true);
  const getRegistration = async () => ({ active: { state }, unregister });
  vi.stubGlobal("navigator", { serviceWorker: { controller, getRegistration } });
  // A rejected has() stands for unreadable files. Resolving to false still counts as readable,
  // since only a rejection leads to unregister.
  vi.stubGlobal("caches", {
    has: () => (readable ? Promise.resolve(false) : Promise.reject(new Error("full"))),
  });
  await dropFailedWorker();
  expect(unregister).toHaveBeenCalledTimes(drops ? 1 : 0);
});
