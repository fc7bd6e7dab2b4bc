/*
 * Fills a database with nearly every kind of data, exports it, restores it into a second file and
 * compares the two. liveIn makes the data, and derivedRows reads the index tables, so that both
 * the snapshot and what is built from it are compared. A separate test holds the list of members
 * that the database object has.
 */
import { expect, test } from "vitest";
import { parseSnapshot, type SqlDriver, snapshotCounts } from "@/database";
import { createCountingIds, openTestDatabase, type TestDatabase } from "@/testing/database";
import { rawRows } from "@/testing/rawRows";
import { createDevelopmentCommands } from "./development/commands";

/**
 * Compared as a sorted list, so the order here is free, but a member added to or taken from the
 * database object must be changed here too.
 */
const MEMBERS = `localUserId schemaVersion conversations conversationList messages activity timeline flows
  selection deleteMessages deleteConversations trash restoreConversations purgeConversations
  purgeExpiredConversations drafts editSessions focusDrafts relations search sendMessage startConversation editMessage
  replaceMessageAsset undoReplaceMessageAsset deleteMessage moveMessage moveMessages undoMove duplicateConversation
  deriveExcerpt moveExcerpt markExcerpt portable getMoveEligibility mergeMessages undoMerge undoMessageRelation merges marks
  assets plan assetTextMarks deriveAssetExcerpt conversationEvents guide navigation databaseBytes events transaction close`;

test("the database object has all of its members", async () => {
  const { db } = await openTestDatabase();
  expect(Object.keys(db).sort()).toEqual(MEMBERS.split(/\s+/).sort());
});

/** Weeks of notes, then a little of everything else that can be done to them. */
async function liveIn({ db, driver, clock }: TestDatabase) {
  await createDevelopmentCommands(db, driver, () => {}).fillNotebook({ messages: 200, now: clock.now() });
  const begin = async (title: string) => (await db.conversations.createConversation({ title })).id;
  const [conversationId, elsewhere] = [await begin("Ideas"), await begin("Elsewhere")];
  const send = async (text: string, more = {}) => {
    // Gives each message a time of its own, so that their order doesn't hang on a tie.
    clock.advance();
    return (await db.sendMessage({ conversationId, text, ...more })).id;
  };

  const asset = await db.assets.registerAsset({
    kind: "file",
    mimeType: "text/plain",
    displayName: "notes.txt",
    sizeBytes: 5,
    storageKey: "d-1",
  });
  await db.assetTextMarks.toggle(asset.id, { start: 0, end: 5 }, "highlight", "notes");
  const root = await send("A root 🌳", { assetIds: [asset.id], assetCaptions: { [asset.id]: "caption" } });
  const reply = await send("A reply", { replyToMessageId: root });
  await send("It goes on", { continueFromMessageId: reply });
  await db.focusDrafts.upsertFocusDraft({ conversationId, originMessageId: root, text: "unsent" });
  // The message that moves has links on both sides: it replies to the root, and another message
  // continues from it.
  await db.moveMessage({ messageId: reply, destinationConversationId: elsewhere });

  // The two messages are sent once, here, and the object is used twice below: the first
  // combination is deleted, then the same two are combined again. That leaves a deleted
  // combination beside a live one.
  const merge = {
    conversationId,
    sourceMessageIds: [await send("one"), await send("two")],
    text: "*one*, two",
  };
  await db.deleteMessage({ messageId: (await db.mergeMessages(merge)).message.id });
  await db.mergeMessages(merge);

  // In this literal the mark U+FEFF takes index 0 and "keep" stands at 1 to 5, so the range 0 to 4
  // counts without the mark.
  const excerpt = { messageId: await send("\uFEFFkeep \0this, cut that"), start: 0, end: 4, excerpt: "keep" };
  await db.deriveExcerpt(excerpt);
  await db.moveExcerpt({ ...excerpt, destinationConversationId: elsewhere });
  await db.guide.say({ conversationId, text: "Welcome" });
  await db.duplicateConversation({ conversationId });

  // Tags are put on one by one, from the last of the three to the first, so that the order of
  // tagging differs from the order of the list.
  for (const tag of (await db.plan.listTags()).slice(0, 3).reverse())
    await db.plan.toggleTag(elsewhere, tag.id);
  // Both go to the trash and one comes back, so the notebook holds a conversation that was
  // restored and one that is still deleted.
  await db.deleteConversations({ conversationIds: [conversationId, elsewhere] });
  await db.restoreConversations({ conversationIds: [elsewhere] });
  return elsewhere;
}

/** Without the time of a search document, which a rebuild takes anew from its entity. */
async function derivedRows(driver: SqlDriver) {
  const { lines } = rawRows(driver);
  // Each query is sorted, since SQLite promises no order without it and the two files were filled
  // in different ways.
  return {
    flows: await lines("SELECT * FROM message_flow_index ORDER BY 1, 2"),
    marks: await lines("SELECT * FROM search_marks ORDER BY 1, 2"),
    fullText: await lines("SELECT * FROM search_fts ORDER BY 1"),
    documents: await lines(
      "SELECT id, entity_id, message_id, conversation_id, text FROM search_documents ORDER BY 1",
    ),
  };
}

test("a notebook that has been lived in comes back row for row in a new file", async () => {
  const original = await openTestDatabase();
  const tagged = await liveIn(original);
  const trashed = await original.driver.getAllAsync<{ id: string }>(
    "SELECT id FROM conversations WHERE deleted_at_ms IS NOT NULL",
  );
  // Asks the table rather than liveIn, which returns only the live conversation. After this no
  // conversation is in the trash when the snapshot is taken.
  await original.db.restoreConversations({ conversationIds: trashed.map((row) => row.id) });
  const snapshot = await original.db.portable.exportSnapshot();
  // A kind of record with no rows would come back equal without proving anything, so each count
  // must be above zero.
  expect(Object.values(snapshotCounts(snapshot))).not.toContain(0);

  const target = { name: "restored.db", clock: original.clock, ids: createCountingIds("new") };
  const fresh = await openTestDatabase(target);
  // Goes through JSON text and the parser, so that a value which JSON can't carry would show up as
  // a difference.
  await fresh.db.portable.restoreSnapshot(parseSnapshot(JSON.stringify(snapshot)));
  expect(fresh.events).toEqual([]);
  await fresh.db.close();

  // The same target is opened again after closing, so the comparisons read what was stored and not
  // what the first connection held in memory.
  const { db, driver } = await openTestDatabase(target);
  expect(await db.portable.exportSnapshot()).toEqual(snapshot);
  expect(await derivedRows(driver)).toEqual(await derivedRows(original.driver));
  expect(await db.plan.tagsOf(tagged)).toEqual(await original.db.plan.tagsOf(tagged));
  expect(await driver.getAllAsync("PRAGMA integrity_check")).toEqual([{ integrity_check: "ok" }]);
  // The restored notebook can still be written to, and its local user is the one of the original.
  expect(await db.sendMessage({ conversationId: tagged, text: "Back again" })).toMatchObject({
    authorId: original.db.localUserId,
  });
});
