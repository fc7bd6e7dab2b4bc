import { expect, test, vi } from "vitest";
import { dropFailedWorker } from "./appUpdate";

test.each([
  ["didn't serve the page", { state: "activated" }, null, true],
  ["served the page", { state: "activated" }, {}, false],
  ["only begins", { state: "activating" }, null, false],
])("whether the start of a page drops a worker that %s", async (_, active, controller, drops) => {
  const unregister = vi.fn(async () => true);
  const getRegistration = async () => ({ active, unregister });
  vi.stubGlobal("navigator", { serviceWorker: { controller, getRegistration } });
  await dropFailedWorker();
  expect(unregister).toHaveBeenCalledTimes(drops ? 1 : 0);
});
