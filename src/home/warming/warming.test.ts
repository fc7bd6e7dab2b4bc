/*
 * Tests how conversations are warmed ahead and how a press opens them, on a test database with
 * timers that move only through wait. The reads of the latest items are counted by a spy, which
 * shows what was fetched and what came from the caches. Those caches are shared by the whole
 * module, so each test works with conversations of its own.
 */
import { expect, test, vi } from "vitest";
import { uuidIdGenerator } from "@/database";
import { beginTransition, endTransition } from "@/diagnostics/transitionProbes";
import { fakeAppState } from "@/platform/fakes/appState";
import { openTestDatabase } from "@/testing/database";
import { createHeldTimers } from "@/testing/heldTimers";
import { canOpenAtOnce, openWhenWarm, prefetchConversation } from "../row/opening";
import { keepWarm } from "./useWarming";
import { warmConversations } from "./warmConversations";

// Vitest hoists this above the imports, so keepWarm subscribes to the same fake that the test sets
// further down.
vi.mock("@/platform/appState", () => import("@/platform/fakes/appState"));

/**
 * Creates the conversations and returns them with held timers and a timeline whose getLatestItems
 * is a spy. Tests must pass on this timeline and not db.timeline, or reads stays empty.
 */
async function notebookOf(count: number) {
  // The caches outlive a test, so no two may share an id.
  const { db } = await openTestDatabase({ ids: uuidIdGenerator });
  const ids: string[] = [];
  while (ids.length < count) ids.push((await db.conversations.createConversation({})).id);
  const getLatestItems = vi.fn(db.timeline.getLatestItems);
  return {
    db,
    ids,
    timeline: { ...db.timeline, getLatestItems },
    reads: getLatestItems,
    ...createHeldTimers(),
  };
}

test("a pass warms the first 64 of 100, and the next one reads only what has changed", async () => {
  const { db, ids, timeline, reads, timers, wait } = await notebookOf(100);
  warmConversations(db, timeline, ids, timers);
  // The first step is due at 400 ms, so nothing may have been read one millisecond earlier.
  await wait(399);
  expect(reads).not.toHaveBeenCalled();
  await wait(60_000);
  expect(ids.filter(canOpenAtOnce)).toEqual(ids.slice(0, 64));

  reads.mockClear();
  // The message makes only the tenth conversation's cached items stale.
  await db.sendMessage({ conversationId: ids[9] ?? "", text: "new" });
  warmConversations(db, timeline, ids, timers);
  // Warm conversations are passed over with a delay of 0, so the nine before the changed one cost
  // no time and its read falls within the same 400 ms.
  await wait(400);
  expect(reads.mock.calls).toEqual([[ids[9], 50]]);
});

test("a pass waits for a transition, goes on after a failure, and can be stopped", async () => {
  const { db, ids, timeline, reads, timers, wait } = await notebookOf(3);
  reads.mockRejectedValueOnce(new Error("unreadable"));
  beginTransition("chat_open");
  const stop = warmConversations(db, timeline, ids, timers);
  // The checks at 400, 650 and 900 ms all find the transition open and take no id from the queue.
  await wait(900);
  expect(reads).not.toHaveBeenCalled();
  endTransition();
  // After 250 ms the next check takes the first id, whose read fails; 120 ms later the second is
  // read. The stop comes before the third, hence false, true, false.
  await wait(250 + 120);
  stop();
  await wait(60_000);
  expect(ids.map(canOpenAtOnce)).toEqual([false, true, false]);
});

test("warming starts over every four minutes and when the page shows again, one pass at a time", async () => {
  const { timers, wait } = createHeldTimers();
  const stopPass = vi.fn();
  const startPass = vi.fn(() => stopPass);
  const stop = keepWarm(startPass, timers);
  await wait(480_000);
  fakeAppState.set("background");
  fakeAppState.set("active");
  stop();
  await wait(480_000);
  // Starts: one at once, two from the periods at 240 and 480 seconds, one on becoming active.
  // Going to the background starts none. Each restart stops the pass before it, which makes three,
  // and the final stop makes four; the last wait shows that no timer is left.
  expect([startPass.mock.calls.length, stopPass.mock.calls.length]).toEqual([4, 4]);
});

test("a press shares the reads of its press-in, and a warm one opens at once", async () => {
  const { db, ids, timeline, reads, timers, wait } = await notebookOf(1);
  const [id = ""] = ids;
  const open = vi.fn();
  prefetchConversation(db, timeline, id);
  openWhenWarm(db, timeline, id, open, timers);
  await wait(0);
  expect(open).toHaveBeenCalledTimes(1);
  await wait(1000);
  openWhenWarm(db, timeline, id, open, timers);
  expect(open).toHaveBeenCalledTimes(2);
  // One read serves the prefetch and both presses.
  expect(reads).toHaveBeenCalledTimes(1);
});

// The last column is how often open has been called by 499 ms: a failed read opens early, an
// unanswered one only when the 500 ms are up.
test.each([
  ["never answers", () => new Promise<never>(() => {}), 0],
  ["fails", () => Promise.reject(new Error("unreadable")), 1],
])("a press whose read %s opens once, within 500 ms", async (_, read, opensEarly) => {
  const { db, ids, timeline, reads, timers, wait } = await notebookOf(1);
  reads.mockImplementation(read);
  const open = vi.fn();
  openWhenWarm(db, timeline, ids[0] ?? "", open, timers);
  await wait(499);
  expect(open).toHaveBeenCalledTimes(opensEarly);
  await wait(1);
  // ids holds a single id, so this expects exactly one call with that id as its only argument.
  expect(open.mock.calls).toEqual([ids]);
});
