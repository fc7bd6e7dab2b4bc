/*
 * Checks how a refused open is explained or retried, with fake handles and a fake `navigator` in
 * place of the browser's storage.
 */
import { expect, test, vi } from "vitest";
import { openSync, whenReleased } from "./syncFile";

test.each([
  ["NotFoundError", "reads", "QuotaExceededError"],
  ["NotFoundError", "doesn't read", "NotFoundError"],
  ["UnknownError", "reads", "FilesStuckError"],
  ["NoModificationAllowedError", "reads", "NoModificationAllowedError"],
])("a %s for a file that the browser %s is reported as a %s", async (refusal, reading, name) => {
  const handle = {
    createSyncAccessHandle: () => Promise.reject(new DOMException("", refusal)),
    // A refusal is renamed only if this read succeeds; `NoModificationAllowedError` has no other
    // name and passes through unchanged.
    getFile: () =>
      reading === "reads" ? Promise.resolve(new File([], "note")) : Promise.reject(new Error()),
  };
  await expect(openSync(handle as unknown as FileSystemFileHandle)).rejects.toMatchObject({ name });
});

test("a refusal is a full disk where the browser can't list its files either, and is waited out otherwise", async () => {
  const held = new DOMException("", "InvalidStateError");
  const values = vi.fn(async function* () {});
  vi.stubGlobal("navigator", { storage: { getDirectory: async () => ({ values }) } });
  const work = vi.fn(async () => "opened").mockRejectedValueOnce(held);
  await expect(whenReleased(work)).resolves.toBe("opened");
  // Listing now fails like the work itself. The check comes at retry 10, after ten waits of 50 ms,
  // so this takes about half a second instead of all 100 retries.
  values.mockImplementation(() => {
    throw held;
  });
  await expect(whenReleased(() => Promise.reject(held))).rejects.toMatchObject({
    name: "QuotaExceededError",
  });
});
