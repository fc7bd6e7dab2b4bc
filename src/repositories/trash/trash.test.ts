/*
 * Exercises the trash from deletion through restoring to erasure, mostly on a scene with a real
 * database and a clock that the tests set. The cases cover what a purge removes and keeps, how a
 * full disk is survived, how the search index catches up later, and when the retention ends. Fake
 * timers hold back the delayed index work until a test lets it run.
 */
import { afterEach, expect, test, vi } from "vitest";
import type { SqlDriver } from "@/database";
import { DAY_MS } from "@/domain";
import { findInconsistencies } from "@/testing/consistency";
import { openScene } from "@/testing/scenes";
import type { Asset } from "../assets/records";
import type { Tag } from "../decoration/records";
import {
  purgeExpiredTrash,
  purgeTrashedConversations,
  restoreTrashed,
  type TrashPurgeOutcome,
} from "./purgeDriver";

/**
 * Nothing waits in an unsent message, except where a test passes its own function.
 */
const inUseElsewhere = async () => [];

// Runs after a failed test too, so faked timers can't leave the next one hanging.
afterEach(() => void vi.useRealTimers());

/** Once the files have gone too. */
async function ended(purge: Promise<TrashPurgeOutcome>) {
  // The purge answers before its files are gone. Waiting for the count as well makes sure that the
  // checks see the final state.
  const outcome = await purge;
  return { ...outcome, failedFiles: await outcome.failedFiles };
}

async function tablesNaming(driver: SqlDriver, ids: string[]): Promise<string[]> {
  // GLOB takes the underscore literally, whereas LIKE would let it stand for any character.
  const tables = await driver.getAllAsync<{ name: string }>(
    "SELECT name FROM sqlite_schema WHERE type = 'table' AND name NOT GLOB 'search_fts_*'",
  );
  const naming: string[] = [];
  for (const { name } of tables) {
    // Searches the whole row as text, so an id or a word is found in whichever column it remains.
    const content = JSON.stringify(await driver.getAllAsync(`SELECT * FROM ${name}`));
    if (ids.some((id) => content.includes(id))) naming.push(name);
  }
  return naming;
}

test("the trash lists and shows its conversations, and restores them with their search documents", async () => {
  const { db, driver, home, clock, events, send, conversation, trash } = await openScene();
  // One has a draft but no message, the other never goes into the trash.
  const [drafted, live] = [await conversation(), await conversation()];
  for (const text of ["one", "two", "three #tag"]) await send(text);
  await db.deleteMessage({ messageId: await send("deleted") });
  await db.drafts.upsertDraft({ conversationId: drafted, text: "unsent" });
  await trash(drafted);
  // Gives home the later deletion time, which puts it at the head of the list.
  clock.advance();
  await trash(home);
  const shown = async (limit?: number) =>
    (await db.trash.listTrashedMessages(home, limit)).map(({ text }) => text);

  expect(await db.trash.listTrashedConversations()).toEqual([
    {
      id: home,
      title: "Notes",
      deletedAt: clock.now(),
      purgeAt: clock.now() + 30 * DAY_MS,
      archived: false,
      preview: "three #tag",
      previewKind: "message",
      messageCount: 3,
    },
    expect.objectContaining({ id: drafted, preview: "unsent", previewKind: "draft", messageCount: 0 }),
  ]);
  // A fraction is rounded down, and 0 still gives one message.
  expect([await shown(2.7), await shown(0)]).toEqual([["two", "three #tag"], ["three #tag"]]);

  events.length = 0;
  // An id that is given twice is restored and announced once, and a live one is only reported.
  expect(await db.restoreConversations({ conversationIds: [drafted, live, home, home] })).toEqual({
    restoredConversationIds: [drafted, home],
    notInTrashConversationIds: [live],
  });
  expect(events).toEqual(
    [drafted, home].map((conversationId) => ({ type: "conversation.restored", conversationId })),
  );
  // The messages are live again, but the trash shows only those of trashed conversations.
  expect(await shown()).toEqual([]);
  expect(await findInconsistencies(driver)).toEqual([]);
});

test("after a purge no table names an erased id or quotes an erased word", async () => {
  const { db, driver, home, events, send, asset, merge, conversation, trash } = await openScene();
  // Stays live and refers to home in several ways, so the purge has to reach rows that belong to
  // another conversation.
  const other = await conversation();
  const root = await send("root!", {
    assetIds: [await asset()],
    marks: [{ start: 0, end: 4, type: "bold" }],
  });
  // Written in one conversation and moved to the other, so traces of the word and the id in either
  // of them must go.
  const away = await send("secret", { conversationId: other });
  await db.marks.setMessageMark(away, "pin", true);
  await db.moveMessage({ messageId: away, destinationConversationId: home });
  const [reply, next] = [
    await send("r", { replyToMessageId: root }),
    await send("n", { continueFromMessageId: root }),
  ];
  const { mergeId, message } = await merge(reply, next);
  const outside = await send("@root", { conversationId: other });
  // The mentions run both ways, because a row has to go whether its source or its target is
  // erased.
  await db.plan.saveMentions(outside, [{ start: 0, end: 5, targetMessageId: root, label: "root" }]);
  await db.plan.saveMentions(root, [{ start: 0, end: 4, targetMessageId: outside, label: "root" }]);
  await db.plan.toggleTag(home, ((await db.plan.createTag("tag", "ink")) as Tag).id);
  await db.marks.setMessageMark(root, "pin", true);
  await db.drafts.upsertDraft({ conversationId: home, text: "draft" });
  // This draft belongs to the live conversation. Only its origin message ties it to the erased
  // one.
  await db.focusDrafts.upsertFocusDraft({ conversationId: other, originMessageId: root, text: "stray" });
  await db.editSessions.upsertEditSession({ conversationId: home, messageId: root, text: "edit" });
  await trash(home);
  events.length = 0;

  expect(await db.purgeConversations({ conversationIds: [other, home, "none"] })).toMatchObject({
    purgedConversationIds: [home],
    skippedConversationIds: [other, "none"],
  });
  // The conversation that quoted an erased message is told first, while the rows that lead to it
  // still exist.
  expect(events).toEqual([
    { type: "conversation.updated", conversationId: other },
    { type: "conversation.purged", conversationId: home },
  ]);
  expect(await tablesNaming(driver, ["secret", home, away, root, reply, next, mergeId, message.id])).toEqual(
    [],
  );
  expect(await findInconsistencies(driver)).toEqual([]);
});

test("a purge deletes the files of only those attachments that nothing else carries or shows", async () => {
  const { db, home, send, asset, conversation, trash } = await openScene();
  const other = await conversation();
  const [shared, background, avatar] = [await asset(), await asset(), await asset()];
  const [own, stubborn] = [await asset(), await asset()];
  // One message carries all five. The next lines give three of them a second use in the other
  // conversation, each of a different sort.
  await send("", { assetIds: [shared, background, avatar, own, stubborn] });
  await send("", { conversationId: other, assetIds: [shared] });
  await db.plan.setBackground(other, background);
  await db.plan.setAvatarImage(other, avatar);
  // A use by the conversation that is being erased doesn't keep an attachment.
  await db.plan.setBackground(home, own);
  // Both are in the trash but only home is purged. The other could still be restored, so what it
  // uses must stay.
  await trash(home, other);

  const deleteBytes = async ({ id }: Asset) => {
    if (id === stubborn) throw new Error("locked");
  };
  const purge = purgeTrashedConversations({ ...db, deleteBytes, inUseElsewhere }, [home]);
  expect(await ended(purge)).toMatchObject({
    releasedAssets: [{ id: own }, { id: stubborn }],
    failedFiles: 1,
  });
  expect(await db.plan.assetFile(own)).toBeNull();
  // The row outlives the failed file deletion, so that the next removal can try again.
  expect(await db.assets.listCollected()).toMatchObject([{ id: stubborn }]);
  // Of five attachments one is gone and one is collected, which leaves the three that the other
  // conversation uses.
  expect(await db.assets.usageByKind()).toMatchObject([{ count: 3 }]);
});

test("a purge that has committed doesn't fail over the rows of its attachments", async () => {
  const { db, home, send, asset, trash } = await openScene();
  await send("photo", { assetIds: [await asset()] });
  await trash(home);
  // The file can be deleted but its row can't. The attachment counts as failed and stays
  // collected, while the purge itself succeeds.
  const assets = { ...db.assets, purgeCollected: () => Promise.reject(new Error("full")) };
  const purge = purgeTrashedConversations({ ...db, assets, deleteBytes() {}, inUseElsewhere }, [home]);
  expect(await ended(purge)).toMatchObject({ failedFiles: 1 });
  expect(await db.assets.listCollected()).toHaveLength(1);
});

test("a full disk keeps no conversation from being deleted, and its words are found no more", async () => {
  const { db, driver, home, send, indexed, trash, conversation } = await openScene();
  await send("secret");
  // Removing words from the index takes more room than marking a conversation, and the engine ends the transaction.
  await driver.execAsync(`CREATE TEMP TRIGGER full BEFORE DELETE ON main.search_documents
    BEGIN SELECT RAISE(ROLLBACK, 'SQLITE_FULL'); END`);
  // Only setTimeout is faked, which is what the delayed index work waits on.
  vi.useFakeTimers({ toFake: ["setTimeout"] });
  await trash(home);
  await vi.runAllTimersAsync();
  expect(await db.trash.listTrashedConversations()).toMatchObject([{ id: home }]);
  expect(await db.search.searchGlobal("secret", { includeArchived: true })).toEqual([]);
  // The word is still in the index, yet the search above doesn't find it, since its conversation
  // is in the trash.
  expect(await indexed("message_text")).toEqual(["secret"]);

  await driver.execAsync("DROP TRIGGER full");
  // Another deletion sets the index work going again, and that also clears what the failed attempt
  // left behind.
  await trash(await conversation());
  await vi.runAllTimersAsync();
  expect(await indexed("message_text")).toEqual([]);
});

test("a deletion answers before a long conversation has left the search index, which bears whatever comes next", async () => {
  const { db, driver, home, send, indexed, conversation, trash } = await openScene();
  const [other, third] = [await conversation(), await conversation()];
  for (let count = 0; count < 1100; count++) await send("long");
  await send("other", { conversationId: other });
  await send("third", { conversationId: third });
  const left = async () => (await indexed("message_text")).length;

  vi.useFakeTimers({ toFake: ["setTimeout"] });
  await trash(home);
  // The 1,100 long messages and the two others are all still indexed when the deletion has
  // answered.
  expect(await left()).toBe(1102);
  await vi.advanceTimersToNextTimerAsync();
  await trash(other);
  await trash(third);
  await db.purgeConversations({ conversationIds: [third] });
  // One timer step has taken out only part of the long conversation.
  expect(await left()).toBeGreaterThan(500);
  // Comes while the index is half cleared, so the documents that were already removed have to be
  // put back.
  await db.restoreConversations({ conversationIds: [home] });
  await vi.runAllTimersAsync();
  // Just the messages of home: one of the others was purged, and the other is still in the trash.
  expect(await left()).toBe(1100);
  expect(await findInconsistencies(driver)).toEqual([]);

  await trash(home);
  await vi.advanceTimersToNextTimerAsync();
  // Closes the database with index work still waiting. Running the remaining timers afterwards
  // must not fail.
  await db.close();
  await vi.runAllTimersAsync();
});

test.each([
  ["chosen", purgeTrashedConversations],
  ["expired", purgeExpiredTrash],
])("where a full disk refuses to erase rows, the files of %s conversations go first", async (_, purge) => {
  const { db, home, clock, send, asset, conversation, trash } = await openScene();
  // The first is free to go, the second is also carried by a live conversation, and the third is
  // reported as in use elsewhere.
  const [own, shared, staged] = [await asset(), await asset(), await asset()];
  // Never trashed here. It is handed to the purge of chosen conversations, which must skip it and
  // leave its attachments alone.
  const restored = await conversation();
  await send("", { assetIds: [own, shared, staged] });
  await send("", { conversationId: restored, assetIds: [shared, await asset()] });
  await trash(home);
  clock.advance(31 * DAY_MS);

  const deleted: string[] = [];
  let restoring: Promise<string> | undefined;
  const unlessFull =
    <Args extends unknown[], Result>(command: (...args: Args) => Promise<Result>) =>
    async (...args: Args) => {
      // The commands refuse until a file has been deleted, so the purge can succeed only if files
      // go before rows.
      if (deleted.length === 0) throw new Error("SQLITE_FULL: sqlite3 result code 13");
      return command(...args);
    };
  const context = {
    ...db,
    purgeConversations: unlessFull(db.purgeConversations),
    purgeExpiredConversations: unlessFull(db.purgeExpiredConversations),
    deleteBytes({ id }: Asset) {
      deleted.push(id);
      // Asks for the restore in the middle of the erasure, and only once. It has to wait for the
      // end, when there is no conversation left to restore; otherwise home would come back without
      // its files.
      restoring ??= restoreTrashed(db, { conversationIds: [home] }).then(
        () => "without its files",
        () => "refused",
      );
    },
    inUseElsewhere: async () => [staged],
  };
  expect(await ended(purge(context, [home, restored]))).toMatchObject({
    purgedConversationIds: [home],
    failedFiles: 0,
  });
  expect(await restoring).toBe("refused");
  // Compared as a set, because a file that was deleted ahead of the rows can come up again when
  // the released attachments are removed.
  expect(new Set(deleted)).toEqual(new Set([own]));
});

// Both numbers are days counted from the newest message: where the clock stands at the deletion,
// and the last moment at which the conversation must still be there. In the first three cases the
// retention runs from the newest message, so it lasts until day 30. In the last one the clock is
// believed, and -800 plus 30 gives -770.
test.each([
  ["that was set back keeps its 30 days", -30, 30],
  ["from before the build does too", -3000, 30],
  ["that is a year behind does too", -365, 30],
  ["that is right keeps them, though a note was written by one that was years ahead", -800, -770],
])("what is deleted by a clock %s", async (_, clockDays, dueDays) => {
  const { db, home, send, clock, conversation, trash } = await openScene();
  await send("newest", { conversationId: await conversation() });
  const newest = clock.now();
  // Puts the clock's lower bound 1,000 days back, so -3000 lies before it and -800 after it.
  clock.earliest = newest - 1000 * DAY_MS;
  clock.set(newest + clockDays * DAY_MS);
  await trash(home);
  clock.set(newest + dueDays * DAY_MS);
  // At exactly 30 days the conversation is still kept; one step of the clock later it goes.
  expect(await db.purgeExpiredConversations()).toMatchObject({ purgedConversationIds: [] });
  clock.advance();
  expect(await db.purgeExpiredConversations()).toMatchObject({ purgedConversationIds: [home] });
});

test("450 expired conversations go in batches of 200, 200 and 50, with other work served between them", async () => {
  const { db, driver, home, clock, send, conversation, trash } = await openScene();
  const expired: string[] = [];
  for (let count = 0; count < 450; count++) {
    const conversationId = await conversation("old");
    await send("text", { conversationId });
    await trash(conversationId);
    expired.push(conversationId);
  }
  // Home is deleted one millisecond after the last of the others. Once 30 days have been added it
  // stands exactly at the limit and stays, while the 450 are past it.
  clock.advance(1);
  await trash(home);
  clock.advance(30 * DAY_MS);

  // What is left in the trash, as a read that starts with a batch's first event finds it.
  const left: Promise<number>[] = [];
  db.events.subscribe(({ conversationId }) => {
    // Lets through the events of conversations 0, 200 and 400, the first of each batch. An id that
    // isn't in the list gives -1, which is passed over.
    if (expired.indexOf(conversationId ?? "") % 200 !== 0) return;
    left.push(db.transaction(async (db) => (await db.trash.listTrashedConversations()).length));
  });
  expect(await ended(purgeExpiredTrash({ ...db, deleteBytes() {}, inUseElsewhere }))).toEqual({
    purgedConversationIds: expired,
    skippedConversationIds: [],
    releasedAssets: [],
    failedFiles: 0,
  });
  // The trash starts with 451, and each read gets its turn right after the batch that it started
  // in: 451 less 200 is 251, then 51, then only home.
  expect(await Promise.all(left)).toEqual([251, 51, 1]);
  expect(await tablesNaming(driver, expired)).toEqual([]);
}, 60_000);
