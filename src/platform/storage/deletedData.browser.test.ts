/*
 * Runs the watch on the browser's private file system twice: first storage is cleared while the
 * notebook's folder remains, then the folder is removed too. Both times the files close for the
 * check, but only the second calls the listener and keeps them closed.
 */
import { expect, onTestFinished, test, vi } from "vitest";
import { noteFailedCall } from "../failures";
import { DATABASE_FOLDER } from "../files/addresses";
import { privateRoot } from "../files/privateRoot";
import { onDataDeleted } from "./deletedData";

const clearedStorage = () => void window.dispatchEvent(new StorageEvent("storage", { key: null }));
const openFiles = () => privateRoot().catch(() => "refused");
const refusedWrite = () => noteFailedCall(["database"], new Error("SQLITE_IOERR"));

test.each([
  ["after a deletion", clearedStorage],
  ["by a refused write alone", refusedWrite],
])(
  "knows a deleted notebook from deleted preferences, and has nobody look for its files, %s",
  async (_, tell) => {
    const root = await privateRoot();
    const pool = await root.getDirectoryHandle(DATABASE_FOLDER, { create: true });
    // The watch holds on to a file's handle to ask later; with an empty folder it would have none
    // and never find the notebook gone.
    await pool.getFileHandle("file", { create: true });
    vi.useFakeTimers({ toFake: ["setTimeout"] });
    onTestFinished(() => void vi.useRealTimers());
    const listener = vi.fn();
    const stop = onDataDeleted(listener);
    onTestFinished(stop);

    clearedStorage();
    await expect.poll(openFiles).toBe("refused");
    await expect.poll(() => vi.advanceTimersByTimeAsync(1000).then(openFiles)).not.toBe("refused");
    expect(listener).not.toHaveBeenCalled();

    await root.removeEntry(DATABASE_FOLDER, { recursive: true });
    // A refused write starts a check only because the file is gone by now; the storage event
    // starts one regardless.
    tell();
    await expect.poll(openFiles).toBe("refused");
    await expect
      .poll(() => vi.advanceTimersByTimeAsync(1000).then(() => listener.mock.calls))
      .toHaveLength(1);
    await expect(privateRoot()).rejects.toThrow();
    // Another page may own a new notebook by then.
    stop();
    await expect.poll(openFiles).not.toBe("refused");
  },
);
