/*
 * Records what the storage copy posts to the worker, with a caller whose `postMessage` keeps one
 * string per message. A removal is the pair of key and null, which `String` turns into "a,", so
 * two removals and the copy number read "write a, b, orvelline.copies," and digits.
 */
import { expect, test } from "vitest";
import { Storage } from "@/platform/storage/keyValue";
import { giveWay } from "@/platform/timers";
import { createCaller } from "@/platform/worker/rpc";
import { copyStorageTo } from "./storageCopy";

test("the removals of one task reach the file together, and before the next command", async () => {
  const posted: string[] = [];
  const worker = createCaller({
    postMessage(message) {
      const { path, args } = message as { path: string[]; args: unknown[][] };
      posted.push([path.at(-1), ...(args[0] ?? []).map(String)].join(" "));
    },
    addEventListener() {},
  });
  for (const key of ["a", "b", "c", "d"]) Storage.setItemSync(key, "kept");
  copyStorageTo(worker)();
  // The first copy is a "replaceAll" of the whole storage. Dropping it leaves just the changes
  // that follow.
  posted.length = 0;

  for (const key of ["a", "b"]) Storage.removeItemSync(key);
  void worker.call(["send"]);
  for (const key of ["c", "d"]) Storage.removeItemSync(key);
  await giveWay();
  await giveWay();
  expect(posted).toEqual([
    expect.stringMatching(/^write a, b, orvelline\.copies,\d+$/),
    "send",
    expect.stringMatching(/^write c, d, orvelline\.copies,\d+$/),
  ]);
});
