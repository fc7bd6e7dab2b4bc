/*
 * Checks when isSaveDue asks for a save, given what the connected folder holds and what has
 * changed in the notebook. A fake folder is connected with 7 as the time of the last save, so
 * copies of 6, 7 and 8 are older, the same and newer. The folder and its state live in the
 * modules, so each test connects anew and forgets the folder at its end.
 */
import { expect, onTestFinished, test, vi } from "vitest";
import { connectFolder, folderReachable, forgetFolder, isSaveDue } from "./folderAccess";
import { folderState } from "./folderState";

vi.mock("@/platform/storage/keyValue", () => import("@/platform/fakes/keyValue"));
// Nothing is read back from this store: keptRoot finds the folder because connectFolder has left
// the handle in memory.
vi.mock("@/platform/storage/indexedStore", () => ({
  indexedStore: () => async () => null,
  isDataKept: async () => true,
}));

const HOUR_MS = 3_600_000;

/**
 * copyTimeIn looks for the time in the first 200 bytes only, so a copyId of 41 characters stands
 * before it here.
 */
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

/** Counts from before this visit, then from now. Two changes of each kind were saved. */
const visits = {
  unchanged: [[2, 2, 2]],
  left: [[3, 2, 2]],
  expired: [
    [2, 2, 2],
    [2, 2, 3],
  ],
  drafted: [
    [1, 2, 2],
    [2, 3, 2],
  ],
  written: [
    [2, 2, 2],
    [3, 2, 2],
  ],
  lost: [[0, 0, 0]],
} satisfies Record<string, number[][]>;

type Visit = keyof typeof visits;

function isDue(visit: Visit, hasProblem?: () => boolean) {
  // A visit with one entry has the same counts before and now, so nothing in it was written since
  // the opening.
  const [before, now] = [visits[visit][0], visits[visit].at(-1)].map((counts) => {
    const [content = 0, drafts = 0, expired = 0] = counts ?? [];
    return async () => ({ content, drafts, expired });
  });
  if (!before || !now) throw new Error(visit);
  folderState.setSavedChanges({ content: 2, drafts: 2, expired: 2 });
  return isSaveDue({ changeCounts: now, countsAtOpening: before }, hasProblem);
}

const EVERY_VISIT = Object.keys(visits) as Visit[];
const fine = () => false;

// "lost" is due beside the older copy because content 0 is below the saved 2, which lowers the bar
// from 7 to 1, and 6 passes it. Without a copy the time found is 0, still below 1, so the hour's
// wait applies.
test.each<[string, () => Promise<File>, Visit[], boolean]>([
  ["another device's newer copy", savedAt(8), EVERY_VISIT, true],
  ["the last save", savedAt(7), ["left", "expired", "drafted", "written", "lost"], true],
  ["an older copy, brought back to be restored", savedAt(6), ["written", "lost"], false],
  ["no copy yet, since a cloud may still be filling it", failing("NotFoundError"), ["written"], false],
  ["a manifest that is just being written", empty, ["written"], false],
  [
    "a manifest that a cloud's program holds",
    failing("NotReadableError"),
    ["left", "expired", "drafted", "written", "lost"],
    true,
  ],
])("beside %s a save is due only after some visits", async (_, getFile, due, isDueAfterProblem) => {
  await connect(getFile);
  const found = await Promise.all(EVERY_VISIT.map((visit) => isDue(visit, fine)));
  expect(EVERY_VISIT.filter((_, index) => found[index])).toEqual(due);
  expect(await isDue("unchanged", () => true)).toBe(isDueAfterProblem);
  // Without hasProblem, equal counts end the check before the folder is looked at, even beside a
  // newer copy.
  expect(await isDue("unchanged")).toBe(false);
});

test("a copy counts as lost once it has been gone for an hour", async () => {
  vi.useFakeTimers({ toFake: ["Date"] });
  onTestFinished(() => void vi.useRealTimers());
  let getFile: () => Promise<File> = empty;
  await connect(() => getFile());
  async function lookAfter(ms: number, visit: Visit = "unchanged") {
    vi.setSystemTime(Date.now() + ms);
    return isDue(visit, fine);
  }
  // The first look notes the time of the miss. One millisecond short of the hour is too early, the
  // full hour is enough.
  expect([await lookAfter(0), await lookAfter(HOUR_MS - 1), await lookAfter(1)]).toEqual([
    false,
    false,
    true,
  ]);
  // It was back meanwhile, or a save has put it there.
  getFile = savedAt(7);
  expect(await lookAfter(HOUR_MS)).toBe(false);
  // The look before this has cleared the noted time, so this miss starts a new hour.
  getFile = failing("NotFoundError");
  expect(await lookAfter(HOUR_MS)).toBe(false);
  folderState.setLastSaved(7);
  expect(await lookAfter(HOUR_MS)).toBe(false);
  // The clock was set back.
  expect([await lookAfter(-9 * HOUR_MS), await lookAfter(HOUR_MS)]).toEqual([false, true]);
  // With "foreign" a missing copy is no reason by itself, however long it is gone; unsaved words
  // still are.
  folderState.setLastError("foreign");
  expect(await lookAfter(HOUR_MS)).toBe(false);
  // Somebody may have emptied the folder to have this notebook saved there.
  expect(await lookAfter(0, "left")).toBe(true);
});

test("words that the last visit has left are saved over an older copy after an hour, and nothing else is", async () => {
  vi.useFakeTimers({ toFake: ["Date"] });
  onTestFinished(() => void vi.useRealTimers());
  await connect(savedAt(6));
  expect(await isDue("left")).toBe(false);
  vi.setSystemTime(Date.now() + HOUR_MS);
  // "expired" differs from the saved counts only in the third number, which hasSameWords ignores.
  const looks = [isDue("unchanged", () => true), isDue("expired"), isDue("left")];
  expect(await Promise.all(looks)).toEqual([false, false, true]);
});

test("a folder that was away, and is back with an older copy, is no problem any more", async () => {
  const folder = await connect(savedAt(6));
  // The order matters: isDue looks at the folder first, which may change the two values read after
  // it.
  const look = async () => [
    await isDue("unchanged", () => folderState.lastError() !== null),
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
