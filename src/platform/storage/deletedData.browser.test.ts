import { expect, onTestFinished, test, vi } from "vitest";
import { noteFailedCall } from "../failures";
import { privateRoot } from "../files/privateRoot";
import { onDataDeleted } from "./deletedData";

type Estimate = StorageEstimate & { usageDetails?: object };

const clearedStorage = () => void window.dispatchEvent(new StorageEvent("storage", { key: null }));
const refusedWrite = () => noteFailedCall(["database"], new Error("SQLITE_IOERR"));

test.each<[string, () => void, Estimate, Estimate, boolean]>([
  ["after a deletion", clearedStorage, { usage: 9e6 }, { usage: 0 }, true],
  ["by a refused write alone", refusedWrite, { usage: 9e6 }, { usage: 16_384 }, true],
  [
    "while the app is fetched anew",
    clearedStorage,
    { usage: 9e6 },
    { usage: 5e6, usageDetails: { caches: 5e6 } },
    true,
  ],
  ["but not where only the preferences are gone", clearedStorage, { usage: 9e6 }, { usage: 9e6 }, false],
  ["but not where the browser never tells", clearedStorage, { usage: 0 }, { usage: 0 }, false],
])(
  "knows a deleted notebook, and has nobody look for its files, %s",
  async (_, tell, before, after, isDeleted) => {
    vi.spyOn(navigator.storage, "estimate").mockResolvedValueOnce(before).mockResolvedValue(after);
    vi.useFakeTimers({ toFake: ["setTimeout"] });
    onTestFinished(() => void vi.useRealTimers());
    const listener = vi.fn();
    const stop = onDataDeleted(listener);
    onTestFinished(stop);
    tell();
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
  },
);
