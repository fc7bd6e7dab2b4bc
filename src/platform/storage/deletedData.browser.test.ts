import { expect, onTestFinished, test, vi } from "vitest";
import { privateRoot } from "../files/privateRoot";
import { onDataDeleted } from "./deletedData";

type Estimate = StorageEstimate & { usageDetails?: object };

test.each<[string, Estimate, Estimate, boolean]>([
  ["after a deletion", { usage: 9 }, { usage: 0 }, true],
  ["while the app is fetched anew", { usage: 9 }, { usage: 5, usageDetails: { caches: 5 } }, true],
  ["where only the preferences are gone", { usage: 9 }, { usage: 9 }, false],
  ["where the browser never tells of anything", { usage: 0 }, { usage: 0 }, false],
])("knows a deleted notebook, and has nobody look for its files: %s", async (_, before, after, isDeleted) => {
  vi.spyOn(navigator.storage, "estimate").mockResolvedValueOnce(before).mockResolvedValueOnce(after);
  vi.useFakeTimers({ toFake: ["setTimeout"] });
  onTestFinished(() => void vi.useRealTimers());
  const listener = vi.fn();
  const stop = onDataDeleted(listener);
  onTestFinished(stop);
  window.dispatchEvent(new StorageEvent("storage", { key: null }));
  await vi.waitFor(() => expect(privateRoot()).rejects.toThrow());

  await vi.advanceTimersByTimeAsync(1000);
  if (isDeleted) {
    await vi.waitFor(() => expect(listener).toHaveBeenCalledOnce());
    await expect(privateRoot()).rejects.toThrow();
    stop();
  }
  // Another page may own a new notebook by then.
  await vi.waitFor(privateRoot);
  expect(listener).toHaveBeenCalledTimes(Number(isDeleted));
});
