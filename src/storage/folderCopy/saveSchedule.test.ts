/*
 * Runs the save schedule on a clock that moves only when a test calls wait, and checks at which
 * milliseconds it asks for a save. connected() sets up a database and a folder whose record
 * matches it, so nothing is due at first. What a test does before start() counts as left over from
 * the last visit; what it does afterwards reaches the schedule as a live change.
 */
import { beforeEach, expect, onTestFinished, test, vi } from "vitest";
import { createStore } from "@/lib/store";
import { storedValues } from "@/platform/fakes/keyValue";
import { writeStorageMode } from "@/shell/firstLaunch/preferences";
import { createHeldClock, openTestDatabase } from "@/testing/database";
import { createHeldTimers } from "@/testing/heldTimers";
import { folderState, isAllSaved } from "./folderState";
import { startSaveSchedule } from "./saveSchedule";

vi.mock("@/platform/storage/keyValue", () => import("@/platform/fakes/keyValue"));

beforeEach(() => storedValues.clear());

async function connected() {
  const { db } = await openTestDatabase();
  const { id: conversationId } = await db.conversations.createConversation({});
  writeStorageMode("local");
  folderState.setUri("folder:Orvelline");
  // Counts the new conversation as saved already. Without this, each start would find it due and
  // add a save at 500.
  folderState.setSavedChanges(await db.portable.changeCounts());
  const clock = createHeldClock(0);
  const { timers, wait } = createHeldTimers(clock);
  const appState = createStore("active");
  const folder = { savedAt: [] as number[], fails: false, isEmptied: false };
  async function save() {
    // The time is noted even for a save that fails, so savedAt lists attempts.
    folder.savedAt.push(clock.now());
    folder.isEmptied = false;
    if (!folder.fails) folderState.setSavedChanges(await db.portable.changeCounts());
  }
  async function start() {
    onTestFinished(
      startSaveSchedule({
        portable: db.portable,
        // A lost copy or an earlier failure counts only when hasProblem is passed, which the
        // schedule does at a start and on "active", but not on "background" or from a timer.
        isDue: async (hasProblem) =>
          !(await isAllSaved(db.portable)) ||
          (hasProblem !== undefined && (folder.isEmptied || hasProblem())),
        save,
        hasProblem: () => folder.fails,
        flushDrafts: async () => {},
        appState,
        timers,
      }),
    );
    // Lets the 500 ms start delay pass, so whatever a test does next happens at 1000 or later.
    await wait(1000);
  }
  const send = () => db.sendMessage({ conversationId, text: "word" });
  const type = (text: string) => db.drafts.upsertDraft({ conversationId, text });
  return { start, send, type, wait, appState, folder };
}

test("three messages 1 s apart give one save, 5,000 ms after the last, and typing doesn't put it off", async () => {
  const { start, send, type, wait, folder } = await connected();
  await start();
  // The messages go out at 1000, 2000 and 3000, and each one restarts the 5000 ms timer: 3000 +
  // 5000 = 8000. The draft at 4000 finds a timer set and leaves it alone.
  for (const _ of [1, 2, 3]) await send().then(() => wait(1000));
  await type("more");
  await wait(100_000);
  expect(folder.savedAt).toEqual([8000]);
});

test("drafts alone are saved 60 s after the first key, or when the app is left", async () => {
  const { start, type, wait, appState, folder } = await connected();
  await start();
  // The keys come at 1000, 26,000 and 51,000. Only the first sets the timer, for 61,000; "abcd" at
  // 76,000 sets another, which leaving the app overtakes.
  for (const text of ["a", "ab", "abc"]) await type(text).then(() => wait(25_000));
  await type("abcd");
  appState.set("background");
  await wait(100_000);
  appState.set("active");
  await wait(100_000);
  expect(folder.savedAt).toEqual([61_000, 76_000]);
});

test("what the last start left unsaved is saved, and after a failure again when the app comes back", async () => {
  const { start, send, wait, appState, folder } = await connected();
  await send();
  folder.fails = true;
  await start();
  await wait(100_000);
  appState.set("background");
  await wait();
  // A failure sets no timer of its own, so the wait up to 101,000 brings no attempt until the
  // app's state changes.
  expect(folder.savedAt).toEqual([500, 101_000]);
});

test("a copy that the folder has lost is saved again at a start, and when the app comes back", async () => {
  const { start, wait, appState, folder } = await connected();
  folder.isEmptied = true;
  await start();
  await wait(1000);
  folder.isEmptied = true;
  // The states change at 3000, 4000, 5000 and 6000. "background" at 3000 doesn't ask about the
  // folder, "active" at 4000 does, and that save ends the loss before the second round.
  for (const state of ["background", "active", "background", "active"]) {
    await wait(1000);
    appState.set(state);
  }
  await wait();
  expect(folder.savedAt).toEqual([500, 4000]);
});

test("nothing is saved without a connected folder", async () => {
  const { start, send, wait, appState, folder } = await connected();
  await start();
  await send();
  // The connection is checked again when a timer fires, so a message sent while the folder was
  // connected isn't saved after it.
  writeStorageMode("undecided");
  await wait(100_000);
  appState.set("background");
  await wait();
  expect(folder.savedAt).toEqual([]);
});
