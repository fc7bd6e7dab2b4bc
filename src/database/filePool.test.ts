/*
 * Counts how often the pool is requested when the first request fails. The fake installer rejects
 * once and would then succeed, so two calls mean that the error was retried and one that it was
 * final.
 */
import type { Sqlite3Static } from "@sqlite.org/sqlite-wasm";
import { expect, onTestFinished, test, vi } from "vitest";
import { openFilePool } from "./filePool";

test.each([
  ["NoModificationAllowedError", 2],
  ["InvalidStateError", 2],
  ["SecurityError", 1],
])("after a %s the pool has been asked for %i times", async (name, times) => {
  vi.stubGlobal("navigator", { storage: {} });
  onTestFinished(() => void vi.unstubAllGlobals());
  const installOpfsSAHPoolVfs = vi
    .fn()
    .mockRejectedValueOnce(new DOMException("", name))
    .mockResolvedValue({ reserveMinimumCapacity() {} });
  // An error that is not retried rejects here, and the count below must still be reached.
  await Promise.allSettled([openFilePool({ installOpfsSAHPoolVfs } as unknown as Sqlite3Static)]);
  expect(installOpfsSAHPoolVfs).toHaveBeenCalledTimes(times);
});
