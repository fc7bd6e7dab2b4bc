/*
 * Runs `startBackgroundSaves` against a test database and a faked platform, and judges it by the
 * banners that stand in `currentBanners`. The folder is either a bare address in `folderState` or
 * a small fake directory handle, and what the mocked worker answers decides whether a save finds a
 * good copy, another device's or refused photos. A visit is played by setting `fakeAppState` to
 * "background" and then "active". Banners, `folderState`, the app state and the mocks are shared
 * by the whole module, so tests close their banners and forget their folder for the next one to
 * start clean.
 */
import { expect, onTestFinished, test, vi } from "vitest";
import { closeBanners, closeScreenBanners, currentBanners } from "@/design/banner/banners";
import { DAY_MS } from "@/domain";
import { createStore } from "@/lib/store";
import { fakeAppState } from "@/platform/fakes/appState";
import { giveWay } from "@/platform/timers";
import type { DatabaseClient } from "@/repositories/client";
import { writeStorageMode } from "@/shell/firstLaunch/preferences";
import { offerUpdate } from "@/shell/offerUpdate";
import { openTestDatabase, TEST_START_MS } from "@/testing/database";
import { startBackgroundSaves } from "./backgroundSaves";
import { connectFolder, forgetFolder } from "./folderAccess";
import { folderState } from "./folderState";
import { saveToFolder } from "./save";

vi.mock("@/platform/storage/keyValue", () => import("@/platform/fakes/keyValue"));
vi.mock("@/platform/appState", () => import("@/platform/fakes/appState"));
vi.mock("@/platform/appUpdate", () => ({ updateReady: createStore(true) }));
// With `spy` the real `saveToFolder` still runs, while its calls and the promises they returned
// are recorded, so that a test can wait for the very save that a visit began.
vi.mock("./save", { spy: true });
/**
 * Hoisted because `copyWorker.ts` calls `lazyWorker` while it is being imported, before an
 * ordinary constant of this module would have its value. `stop` has to exist, since
 * `withCopyWorker` calls it after each piece of work.
 */
const worker = vi.hoisted(() => ({ call: vi.fn(), stop() {} }));
vi.mock("@/platform/worker/lazyWorker", () => ({ lazyWorker: () => worker }));
vi.mock("@/platform/storage/indexedStore", () => ({
  indexedStore: () => async () => null,
  isDataKept: async () => true,
}));

/**
 * Whatever directory and file name is asked for, the same JSON comes back, so the folder seems to
 * hold a copy of that time. Only one level of directories can be opened, and the listing of the
 * root is empty.
 */
function folderSavedAt(createdAtMs: number) {
  const getFile = async () => new File([JSON.stringify({ createdAtMs })], "");
  return {
    queryPermission: async () => "granted",
    keys: () => [].values(),
    getDirectoryHandle: async () => ({ getFileHandle: async () => ({ getFile }) }),
  };
}

/**
 * Answers in the shape that `deleteConversations` takes, which lets `writeAndDelete` pass it
 * straight on.
 */
async function write(db: DatabaseClient) {
  const { id } = await db.conversations.createConversation({});
  await db.sendMessage({ conversationId: id, text: "A note" });
  return { conversationIds: [id] };
}

const writeAndDelete = async (db: DatabaseClient) => db.deleteConversations(await write(db));

test("a banner says at each visit that the folder can't be reached, and goes only when that is over", async () => {
  // Only timeouts are faked. `Date` and promises go on as usual, so the database's own work isn't
  // held up.
  vi.useFakeTimers({ toFake: ["setTimeout", "clearTimeout"] });
  onTestFinished(() => void vi.useRealTimers());
  const { db } = await openTestDatabase();
  writeStorageMode("local");
  folderState.setUri("folder:Orvelline");
  folderState.setBookmark("gone");
  onTestFinished(startBackgroundSaves(db));
  const texts = () => currentBanners.getSnapshot().map(({ banner }) => banner.text);
  const whenShown = () =>
    vi.waitFor(() => {
      // Each try moves the clock on by 5 s, so the delays of the save schedule pass without being
      // waited for.
      vi.advanceTimersByTime(5000);
      expect(texts()).toEqual([expect.stringContaining("The folder isn’t available.")]);
    }, 30_000);
  await whenShown();
  closeBanners();
  // Each change of the app state raises `visit`, so the news gets a new key and the same problem
  // is told again, though `told` still holds the earlier one.
  fakeAppState.set("background");
  fakeAppState.set("active");
  await whenShown();
  // The banner is shown with `outlivesScreen`, so closing those of a screen must leave it
  // standing.
  closeScreenBanners();
  expect(texts()).toHaveLength(1);

  // With nothing unsaved, it may be on a disk that lies in a drawer. Who then writes is told all the same.
  for (const visits of [[1, 0], [1]]) {
    // Now the counts equal the saved ones, and the occasion of an unreachable folder is its
    // content count, not the visit. The first visit tells, the second finds the same key and is
    // silent. In the second round a note has been added, so the count and with it the key are new.
    folderState.setSavedChanges(await db.portable.changeCounts());
    for (const told of visits) {
      closeBanners();
      // Cleared before the visit, so that `results[0]` below is the save of this visit and not of
      // an earlier one.
      vi.mocked(saveToFolder).mockClear();
      fakeAppState.set("background");
      fakeAppState.set("active");
      await expect.poll(() => saveToFolder).toHaveBeenCalled();
      await vi.mocked(saveToFolder).mock.results[0]?.value;
      // The spied promise ends before the code around it has compared the counts and shown its
      // banner. Without this pause, an expected 0 could pass merely because the banner was still
      // to come.
      await giveWay();
      expect(texts()).toHaveLength(told);
    }
    closeBanners();
    // A new note makes the counts differ from the saved ones, so the key falls back to the visit,
    // which has not been told yet.
    await write(db);
    await whenShown();
  }
  // Without a folder there is no problem left, and the subscription to `storageView` takes the
  // banner back, with no save in between.
  forgetFolder();
  expect(texts()).toEqual([]);
});

test("a visit tells again of a folder that goes away again after a good save, also if a draft finds that out", async () => {
  vi.useFakeTimers({ toFake: ["setTimeout", "clearTimeout"] });
  onTestFinished(() => void vi.useRealTimers());
  const { db } = await openTestDatabase();
  const { id: conversationId } = await db.conversations.createConversation({});
  const folder = folderSavedAt(1);
  onTestFinished(forgetFolder);
  await connectFolder(folder as unknown as FileSystemDirectoryHandle, 1);
  const saved = { skipped: [], refused: false, lackedRoom: false, createdAtMs: 1, unchecked: [] };
  // The worker is called with the job's name in an array. `copyIds` finds no copy of another
  // device, and other jobs answer as a complete save.
  worker.call.mockImplementation(async ([name]) => (name === "copyIds" ? [] : saved));
  onTestFinished(startBackgroundSaves(db));
  const { keys } = folder;
  for (const text of ["One", "Two"]) {
    folder.keys = () => {
      throw new DOMException("", "NotFoundError");
    };
    // Only a draft changes and nobody leaves the app, so `visit` stays 0. The second round is told
    // only because the good save between them has emptied `told`.
    await db.drafts.upsertDraft({ conversationId, text });
    await vi.waitFor(() => {
      vi.advanceTimersByTime(60_000);
      expect(currentBanners.getSnapshot()).toHaveLength(1);
    }, 10_000);
    folder.keys = keys;
    // Called directly, past the `save` that shows banners. The banner still goes, because
    // `storageView` then reports no problem.
    await saveToFolder(db);
    expect(currentBanners.getSnapshot()).toEqual([]);
  }
});

test("a visit tells of missing photos only if it has looked at all, in a folder that is still there", async () => {
  const { db } = await openTestDatabase();
  const folder = folderSavedAt(1);
  onTestFinished(forgetFolder);
  await connectFolder(folder as unknown as FileSystemDirectoryHandle, null);
  const whole = { skipped: [], refused: false, lackedRoom: false };
  const missing = { ...whole, skipped: ["c0ffee: gone"], refused: true };
  const jobs = {
    copyIds: () => [],
    saveToDirectory: () => ({ ...whole, createdAtMs: 1, unchecked: [{ id: "c0ffee" }] }),
  };
  // In turn: the look finds a photo gone, is cut off by another save, finds it gone again, and
  // ends in a folder whose permission was lost meanwhile. `Object.assign` answers the folder,
  // which is truthy, so the last look still yields `missing`.
  const looks: (() => unknown)[] = [
    () => missing,
    () => Promise.reject(new Error("another save has begun")),
    () => missing,
    () => Object.assign(folder, { queryPermission: async () => "prompt" }) && missing,
  ];
  const told: string[][] = [];
  for (const mendAttachments of looks) {
    worker.call.mockImplementation(async ([name]) => ({ ...jobs, mendAttachments })[name as "copyIds"]());
    vi.mocked(saveToFolder).mockClear();
    // Each start has an empty `told`, so the silence of the second look can't come from there: it
    // rests on `lastErrorTold`, which `folderState` keeps from one start to the next.
    const stop = startBackgroundSaves(db);
    await expect.poll(() => saveToFolder).toHaveBeenCalled();
    await vi.mocked(saveToFolder).mock.results[0]?.value;
    await giveWay();
    told.push(currentBanners.getSnapshot().map(({ banner }) => banner.text.slice(0, 10)));
    closeBanners();
    // Otherwise the schedules of earlier rounds would go on saving and showing banners beside the
    // new one.
    stop();
  }
  expect(told).toEqual([["Saved, but"], [], ["Saved, but"], ["The folder"]]);
});

test("an old device that is kept for reading says once a start that another one saves to its folder", async () => {
  const { db } = await openTestDatabase();
  await write(db);
  await writeAndDelete(db);
  onTestFinished(forgetFolder);
  await connectFolder(folderSavedAt(8) as unknown as FileSystemDirectoryHandle, 7);
  folderState.setSavedChanges(await db.portable.changeCounts());
  // What expires there is nothing that somebody has written.
  await db.purgeExpiredConversations(TEST_START_MS + 31 * DAY_MS);
  // The folder answers with an id that isn't this device's, so a save counts it as another's copy.
  worker.call.mockImplementation(async () => ["another's 1"]);
  onTestFinished(startBackgroundSaves(db));
  const told: number[] = [];
  for (const visit of ["start", "return", "return", "return after writing"]) {
    if (visit === "return after writing") await write(db);
    if (visit !== "start") fakeAppState.set("background");
    vi.mocked(saveToFolder).mockClear();
    fakeAppState.set("active");
    await expect.poll(() => saveToFolder).toHaveBeenCalled();
    await vi.mocked(saveToFolder).mock.results[0]?.value;
    await giveWay();
    told.push(currentBanners.getSnapshot().length);
    closeBanners();
  }
  // The start tells under the key of the content count, and both returns meet that key again.
  // After writing, the counts differ from the saved ones, so the visit is the key and the banner
  // comes back.
  expect(told).toEqual([1, 0, 0, 1]);
});

// The columns are the notebook's state, the folder's permission, the content count of the last
// save, how the notebook is filled, and the title of the banner's button. A count of 99 stands for
// a notebook that once had content, 0 for one that had none. `undefined` still expects a banner,
// only one without a button.
test.each<[string, PermissionState, number, (db: DatabaseClient) => Promise<unknown>, string | undefined]>([
  ["blank", "granted", 0, async () => {}, "Restore"],
  ["all in the Recycle Bin", "granted", 0, writeAndDelete, undefined],
  ["all in the Recycle Bin, where one was lost,", "granted", 99, writeAndDelete, "Restore"],
  ["begun anew", "granted", 99, write, undefined],
  ["blank, where one was lost and the folder can't be opened yet", "prompt", 99, async () => {}, "Restore"],
  ["blank from the first day, where it can't", "prompt", 0, async () => {}, "Reconnect"],
])("beside another's copy, a notebook that is %s", async (_, permission, content, begin, wayOut) => {
  const { db } = await openTestDatabase();
  await begin(db);
  onTestFinished(forgetFolder);
  const folder = { ...folderSavedAt(1), queryPermission: async () => permission };
  await connectFolder(folder as unknown as FileSystemDirectoryHandle, null);
  folderState.setSavedChanges({ content, drafts: 1, expired: 0 });
  worker.call.mockImplementation(async () => ["another's 1"]);
  onTestFinished(startBackgroundSaves(db));
  const offers = () => currentBanners.getSnapshot().map(({ banner }) => banner.undo?.title);
  await vi.waitFor(() => expect(offers()).toEqual([wayOut]), 30_000);
  await write(db);
  // Checked without waiting: a new message takes back an offer to restore at once, through the
  // database's events. Banners with another way out, or none, stay until a save finds something
  // else.
  expect(offers()).toEqual(wayOut === "Restore" ? [] : [wayOut]);
  closeBanners();
});

test("an update is offered below the copy to restore, whichever comes first", async () => {
  const { db } = await openTestDatabase();
  onTestFinished(forgetFolder);
  await connectFolder(folderSavedAt(1) as unknown as FileSystemDirectoryHandle, null);
  folderState.setSavedChanges({ content: 0, drafts: 1, expired: 0 });
  worker.call.mockImplementation(async () => ["another's 1"]);
  const offers = () => currentBanners.getSnapshot().map(({ banner }) => banner.undo?.title);
  offerUpdate()();
  onTestFinished(startBackgroundSaves(db));
  await vi.waitFor(() => expect(offers()).toEqual(["Update now", "Restore"]), 30_000);
  // Offered a second time, now after the copy: the order must not change, nor may a second update
  // banner appear.
  offerUpdate()();
  expect(offers()).toEqual(["Update now", "Restore"]);
  closeBanners();
});

test("a copy that a named conversation kept out is offered again once that is deleted", async () => {
  vi.useFakeTimers({ toFake: ["setTimeout", "clearTimeout"] });
  onTestFinished(() => void vi.useRealTimers());
  const { db } = await openTestDatabase();
  onTestFinished(forgetFolder);
  await connectFolder(folderSavedAt(1) as unknown as FileSystemDirectoryHandle, null);
  folderState.setSavedChanges({ content: 99, drafts: 1, expired: 0 });
  worker.call.mockImplementation(async () => ["another's 1"]);
  onTestFinished(startBackgroundSaves(db));
  const offered = (title?: string) =>
    vi.waitFor(async () => {
      // The async form lets promises settle between the timers, which a save that waits for the
      // database needs in order to get to its end.
      await vi.advanceTimersByTimeAsync(1000);
      expect(currentBanners.getSnapshot().map(({ banner }) => banner.undo?.title)).toEqual([title]);
    }, 10_000);
  await offered("Restore");
  // It has a title but no message, so no "message.created" takes the offer back. The next save
  // does, by comparing `offersCopy` before and after, and it empties `told`, so that "Restore" can
  // be shown again after the deletion.
  const { id } = await db.conversations.createConversation({ title: "Named" });
  await offered(undefined);
  await db.deleteConversations({ conversationIds: [id] });
  await offered("Restore");
  closeBanners();
});

test("a photo that the folder refuses is told once, and each further one", async () => {
  const { db } = await openTestDatabase();
  writeStorageMode("local");
  folderState.setUri("folder:Orvelline");
  let refused = 1;
  vi.mocked(saveToFolder).mockImplementation(async () => {
    // The detail starts with the number of refused photos, and `occasion` takes what stands before
    // the colon: "1: photo" gives the key "1 refused".
    folderState.setLastError("refused", `${refused}: photo`);
    return true;
  });
  await saveToFolder(db);
  onTestFinished(forgetFolder);
  onTestFinished(startBackgroundSaves(db));
  const told: number[] = [];
  // The loop assigns the outer `refused`, which the mocked save reads. The keys are "1 refused"
  // twice and then "2 refused" twice, so only the first of each pair is told.
  for (refused of [1, 1, 2, 2]) {
    const saves = vi.mocked(saveToFolder).mock.calls.length;
    fakeAppState.set("background");
    fakeAppState.set("active");
    await expect.poll(() => vi.mocked(saveToFolder).mock.calls.length).toBeGreaterThan(saves);
    await giveWay();
    told.push(currentBanners.getSnapshot().length);
    closeBanners();
  }
  expect(told).toEqual([1, 0, 1, 0]);
});

test("the start after a restore without a folder says once that nothing is saved yet", async () => {
  const { db } = await openTestDatabase();
  folderState.setLacksFolder(true);
  const shown = [1, 2].map(() => {
    // Started and stopped in one go: this banner is shown before the function returns, not by a
    // save. Showing it also clears `lacksFolder`, so the second start has nothing to say.
    startBackgroundSaves(db)();
    const banners = currentBanners.getSnapshot().map(({ banner }) => [banner.text, banner.undo?.title]);
    closeBanners();
    return banners;
  });
  expect(shown).toEqual([[[expect.stringContaining("no copy in a folder"), "Choose folder"]], []]);
});
