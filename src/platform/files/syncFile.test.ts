import { expect, test } from "vitest";
import { openSync } from "./syncFile";

test.each([
  ["NotFoundError", "reads", "QuotaExceededError"],
  ["NotFoundError", "doesn't read", "NotFoundError"],
  ["UnknownError", "reads", "FilesStuckError"],
  ["NoModificationAllowedError", "reads", "NoModificationAllowedError"],
])("a %s for a file that the browser %s is reported as a %s", async (refusal, reading, name) => {
  const handle = {
    createSyncAccessHandle: () => Promise.reject(new DOMException("", refusal)),
    getFile: () =>
      reading === "reads" ? Promise.resolve(new File([], "note")) : Promise.reject(new Error()),
  };
  await expect(openSync(handle as unknown as FileSystemFileHandle)).rejects.toMatchObject({ name });
});
