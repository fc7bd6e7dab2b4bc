/*
 * Duplicates conversations and compares the copy with what was set up: contents, events, title and
 * failures. Each test opens its own scene, fills it through the scene's helpers and then calls
 * `duplicateConversation`. Where the repositories' reads don't show enough, a test takes raw rows
 * from `driver` or has `findInconsistencies` go over the database.
 */
import { expect, test } from "vitest";
import { giveWay } from "@/platform/timers";
import { findInconsistencies } from "@/testing/consistency";
import { openScene } from "@/testing/scenes";

test("a copy holds the live messages with their links, marks and attachments", async () => {
  const { db, home, clock, events, send, asset, merge } = await openScene();
  const photo = await asset();
  const marks = [{ start: 0, end: 2, type: "bold" as const }];
  const root = await send("root", { marks, assetIds: [photo], assetCaptions: { [photo]: "caption" } });
  const reply = await send("reply", { replyToMessageId: root });
  const gone = await send("gone");
  const orphan = await send("orphan", { replyToMessageId: gone });
  await merge(await send("a"), await send("b"));
  await merge(gone, orphan);
  // Deleted only now, it leaves "orphan" with a reply link and a merge that each lack one end. The
  // copy has to drop both.
  await db.deleteMessage({ messageId: gone });
  const edited = await db.editMessage({ messageId: reply, text: "reply!" });
  await db.marks.setMessageMark(root, "pin", true);
  await db.conversations.pinConversation(home);
  await db.conversations.archiveConversation(home);
  clock.advance();
  events.length = 0;

  const { conversation, messageCount } = await db.duplicateConversation({ conversationId: home });

  const now = clock.now();
  expect(conversation).toMatchObject({ title: "Notes", pinnedAt: null, archivedAt: null, duplicatedAt: now });
  // Eight messages were made, counting the two merged ones, and "gone" is no longer live. The
  // sources "a" and "b" count too, though the list below leaves them out.
  expect(messageCount).toBe(7);
  // `begin` creates the conversation with its events muted, so all of these come from `reveal`,
  // the conversation before its messages.
  expect(events.map(({ type }) => type)).toEqual([
    "conversation.created",
    ...Array(7).fill("message.created"),
  ]);
  const copies = await db.messages.getLatestMessages(conversation.id, 50);
  expect(copies).toMatchObject([
    { text: "root", marks, assets: [{ id: photo }] },
    { editedAt: edited.editedAt, updatedAt: edited.createdAt, relation: { targetMessageId: copies[0]?.id } },
    { text: "orphan", relation: null, mergedInto: null },
    { text: "combined", merge: { sourceCount: 2 } },
    { text: "combined", merge: null },
  ]);
  expect(copies[0]?.assets?.[0]).not.toHaveProperty("caption");
  expect((await db.marks.getConversationMarks(conversation.id)).pins).toMatchObject([{ text: "root" }]);
});

test("a copied message has every column of its original", async () => {
  const { db, driver, home, send } = await openScene();
  await send("original");
  // With its default, a column that is left out would look copied.
  const columns = await driver.getAllAsync<{ name: string }>(
    `SELECT name FROM pragma_table_info('messages')
     WHERE name NOT IN ('id', 'conversation_id', 'author_id', 'deleted_at_ms')`,
  );
  // `updated_at_ms` is filled from `created_at_ms` in the copy and still compares equal, since
  // both are 1 here. `deleted_at_ms` is excluded above because a message that has it set isn't
  // copied.
  await driver.runAsync(`UPDATE messages SET ${columns.map(({ name }) => `${name} = 1`)}`);
  const { id } = (await db.duplicateConversation({ conversationId: home })).conversation;
  // The comparison yields 0 for the original and 1 for the copy, so the original is `rows[0]`.
  const rows = await driver.getAllAsync("SELECT * FROM messages ORDER BY conversation_id = ?", [id]);
  expect(rows[1]).toEqual({ ...rows[0], id: expect.any(String), conversation_id: id });
});

test.each(["replyToMessageId", "continueFromMessageId"])(
  "a chain by %s that was written while the clock ran backwards keeps its flow",
  async (link) => {
    const { db, driver, home, clock, send } = await openScene();
    let last = await send("root");
    for (const text of ["second", "third", "fourth"]) {
      // Each message is 5000 older than its target, which puts "fourth" 15000 before "root".
      // Inserting by time would start the chain at the wrong end.
      clock.advance(-5000);
      last = await send(text, { [link]: last });
    }
    await db.duplicateConversation({ conversationId: home });
    expect(await findInconsistencies(driver)).toEqual([]);
  },
);

test("reads pass between the steps of a long copy and see none of it, and one that fails leaves nothing", async () => {
  const { db, driver, home, send } = await openScene();
  let last = await send("root");
  // With the root that makes 502 messages and 501 links, both just over the 500 of one step, so
  // each kind takes two transactions.
  for (let count = 0; count < 501; count++) last = await send("more", { replyToMessageId: last });

  let copied = false;
  const copying = db.duplicateConversation({ conversationId: home }).finally(() => {
    copied = true;
  });
  const seen: number[] = [];
  for (await giveWay(); !copied; await giveWay())
    seen.push((await db.conversations.listConversations()).length);
  // More than one read got through while the copy ran, and each of them counted the original
  // alone.
  expect([seen.length > 1, new Set(seen)]).toEqual([true, new Set([1])]);
  expect(await copying).toMatchObject({ messageCount: 502 });
  expect(await findInconsistencies(driver)).toEqual([]);

  // Without a filter on `deleted_at_ms`, a hidden copy left behind would show up here.
  const rows = () => driver.getAllAsync("SELECT id FROM conversations UNION ALL SELECT id FROM messages");
  const before = await rows();
  // Relations are inserted after the messages have been committed, so a rollback alone can't
  // remove those; the copy must be erased.
  await driver.execAsync(`CREATE TRIGGER refusal BEFORE INSERT ON message_relations
    BEGIN SELECT RAISE(ABORT, 'refused'); END`);
  await expect(db.duplicateConversation({ conversationId: home })).rejects.toThrow("refused");
  expect(await rows()).toEqual(before);
});

test("a given title holds, also none; a conversation in the trash can't be copied", async () => {
  const { db, home, trash } = await openScene();
  const copy = (title?: string | null) => db.duplicateConversation({ conversationId: home, title });
  expect(await copy(" Other ")).toMatchObject({ conversation: { title: "Other" }, messageCount: 0 });
  expect((await copy(null)).conversation.title).toBeNull();
  await trash(home);
  await expect(copy()).rejects.toMatchObject({ name: "ConversationNotFoundError", conversationId: home });
});
