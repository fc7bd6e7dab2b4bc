import { expect, onTestFinished, test, vi } from "vitest";
import { connectFolder, folderReachable, forgetFolder, lacksLastSave } from "./folderAccess";
import { folderState } from "./folderState";

vi.mock("@/platform/storage/keyValue", () => import("@/platform/fakes/keyValue"));
vi.mock("@/platform/storage/indexedStore", () => ({
  indexedStore: () => async () => null,
  isDataKept: async () => true,
}));

const HOUR_MS = 3_600_000;

const savedAt = (createdAtMs: number) => async () =>
  new File([JSON.stringify({ copyId: `${crypto.randomUUID()} 1234`, version: 2, createdAtMs })], "");
const failing = (name: string) => () => Promise.reject(new DOMException("", name));
const empty = async () => new File([], "");

async function connect(getFile: () => Promise<File>) {
  const hidden = { getFileHandle: async () => ({ getFile }) };
  const folder = {
    queryPermission: async () => "granted",
    keys: () => ({ next: async () => {} }),
    getDirectoryHandle: async () => hidden,
  };
  onTestFinished(forgetFolder);
  await connectFolder(folder as unknown as FileSystemDirectoryHandle, 7);
  return folder;
}

test.each<[string, () => Promise<File>, ...boolean[]]>([
  ["another device's newer copy", savedAt(8), true, true, true],
  ["the last save", savedAt(7), false, true, true],
  ["an older copy, brought back to be restored", savedAt(6), false, false, true],
  ["no copy yet, since a cloud may still be filling it", failing("NotFoundError"), false, false, false],
  ["a manifest that is just being written", empty, false, false, false],
  ["a manifest that a cloud's program holds", failing("NotReadableError"), false, true, true],
])("a notebook that is unchanged in this visit beside %s", async (_, getFile, ...isDue) => {
  await connect(getFile);
  const looks = [lacksLastSave(() => false), lacksLastSave(() => true), lacksLastSave(() => true, true)];
  expect(await Promise.all(looks)).toEqual(isDue);
});

test("a copy counts as lost once it has been gone for an hour", async () => {
  vi.useFakeTimers({ toFake: ["Date"] });
  onTestFinished(() => void vi.useRealTimers());
  let getFile: () => Promise<File> = empty;
  await connect(() => getFile());
  async function lookAfter(ms: number) {
    vi.setSystemTime(Date.now() + ms);
    return lacksLastSave(() => false);
  }
  expect([await lookAfter(0), await lookAfter(HOUR_MS - 1), await lookAfter(1)]).toEqual([
    false,
    false,
    true,
  ]);
  // It was back meanwhile, or a save has put it there.
  getFile = savedAt(7);
  expect(await lookAfter(HOUR_MS)).toBe(false);
  getFile = failing("NotFoundError");
  expect(await lookAfter(HOUR_MS)).toBe(false);
  folderState.setLastSaved(7);
  expect(await lookAfter(HOUR_MS)).toBe(false);
  // The clock was set back.
  expect([await lookAfter(-9 * HOUR_MS), await lookAfter(HOUR_MS)]).toEqual([false, true]);
  folderState.setLastError("foreign");
  expect(await lookAfter(HOUR_MS)).toBe(false);
  // Somebody may have emptied the folder to have this notebook saved there.
  expect(await lacksLastSave(() => true, true)).toBe(true);
});

test("a folder that was away, and is back with an older copy, is no problem any more", async () => {
  const folder = await connect(savedAt(6));
  const look = async () => [
    await lacksLastSave(() => folderState.lastError() !== null),
    folderReachable.getSnapshot(),
    folderState.lastError(),
  ];
  const { keys } = folder;
  folder.keys = () => ({ next: failing("NotFoundError") });
  expect(await look()).toEqual([true, false, null]);
  folderState.setLastError("unreachable");
  folder.keys = keys;
  expect(await look()).toEqual([false, true, null]);
});
