import { expect, onTestFinished, test, vi } from "vitest";
import { connectFolder, folderReachable, forgetFolder, hasLostCopy } from "./folderAccess";

vi.mock("@/platform/storage/keyValue", () => import("@/platform/fakes/keyValue"));
vi.mock("@/platform/storage/indexedStore", () => ({
  indexedStore: () => async () => null,
  isDataKept: async () => true,
}));

const savedAt = (createdAtMs: number) => async () =>
  new File([JSON.stringify({ copyId: `${crypto.randomUUID()} 1234`, version: 2, createdAtMs })], "");
const failing = (name: string) => () => Promise.reject(new DOMException("", name));

test.each<[string, () => Promise<File>, PermissionState, boolean]>([
  ["nothing", failing("NotFoundError"), "granted", true],
  ["another device's newer copy", savedAt(8), "granted", true],
  ["the last save", savedAt(7), "granted", false],
  ["an older copy, brought back to be restored", savedAt(6), "granted", false],
  ["a manifest that is just being written", async () => new File([], ""), "granted", false],
  ["a manifest that a cloud's program holds", failing("NotReadableError"), "granted", false],
  ["what can't be seen before one reconnects", failing("NotFoundError"), "prompt", false],
])("tells whether the last save has gone from a folder with %s", async (_, getFile, permission, isLost) => {
  const hidden = { getFileHandle: async () => ({ getFile }) };
  const folder = { queryPermission: async () => permission, getDirectoryHandle: async () => hidden };
  onTestFinished(forgetFolder);
  await connectFolder(folder as unknown as FileSystemDirectoryHandle, 7);
  expect([await hasLostCopy(), folderReachable.getSnapshot()]).toEqual([isLost, true]);
});
