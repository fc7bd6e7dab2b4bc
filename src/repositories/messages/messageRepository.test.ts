/*
 * Exercises what reading a message brings along (quote, media preview, merge and its attachments),
 * the window around a message, the lookups by day, and the rescue of messages from a damaged
 * database. The damage is done on purpose, by dropping tables or blanking pages of the test's own
 * database.
 */
import { describe, expect, test } from "vitest";
import type { AssetKind } from "@/domain";
import { openTestConversation } from "@/testing/conversation";
import { parseMediaPreview } from "../records/mediaPreview";

describe("a message's record", () => {
  test("quotes the start of its target with the marks that reach into it, until the target is deleted", async () => {
    const { db, send, reply, remove } = await openTestConversation();
    // The excerpt stops at 160 of the 200 letters. The bold mark from 150 to 170 is therefore cut
    // to end at 160, and the italic one, which starts at 165, is left out.
    const target = await send("a".repeat(200), {
      marks: [
        { start: 150, end: 170, type: "bold" },
        { start: 165, end: 170, type: "italic" },
      ],
    });
    const answer = await reply(target);
    const link = { type: "reply", targetMessageId: target.id };
    expect(answer.relation).toStrictEqual({
      ...link,
      targetAvailable: true,
      targetExcerpt: "a".repeat(160),
      targetMarks: [{ start: 150, end: 160, type: "bold" }],
    });
    expect(answer.replyAttachment).toEqual({ attachmentMessageId: target.id, depth: 1 });

    // This second reply is deleted at once, so the count of 1 shows that deleted replies aren't
    // counted.
    await remove(await reply(target));
    expect((await remove(target)).directReplyCount).toBe(1);
    // The strict comparison also demands that no targetMarks key is left behind, not even an
    // undefined one.
    expect((await db.messages.getMessage(answer.id))?.relation).toStrictEqual({
      ...link,
      targetAvailable: false,
      targetExcerpt: null,
    });
  });

  // The last value sums up the kinds: "any" once a file is among different ones, "visual" for a
  // gif with a video, and undefined when all are the same. A thumbnail is expected for a leading
  // image or gif, not for a leading video.
  test.each<[AssetKind[], boolean, string | undefined]>([
    [["image", "file", "file"], true, "any"],
    [["gif", "video"], true, "visual"],
    [["video", "video"], false, undefined],
  ])("previews a target with %j by the first of them", async (kinds, hasThumb, mixed) => {
    const { send, carryOn, register } = await openTestConversation();
    // Registered last to first, so that the order of the ids isn't that of the positions.
    const assets = [];
    for (const kind of kinds.toReversed()) assets.unshift(await register(kind, `file ${assets.length}`));
    const step = await carryOn(await send("", { assetIds: assets.map((asset) => asset.id) }));
    expect(step.continuation?.targetMedia).toEqual({
      kind: kinds[0],
      count: kinds.length,
      name: assets[0]?.displayName,
      thumbKey: hasThumb ? assets[0]?.storageKey : undefined,
      mixed,
    });
  });

  test.each(["{", "{}", "[0,0,0,null,null,null,null]"])("has no preview for %s", (json) => {
    expect(parseMediaPreview(json)).toBeNull();
  });

  test("carries, when combined, the attachments of its live sources in their order", async () => {
    const { db, conversationId, send, remove, register } = await openTestConversation();
    const withPhoto = async (name: string) => send(name, { assetIds: [(await register("image", name)).id] });
    const deleted = await withPhoto("deleted");
    const sources = [deleted, await withPhoto("first"), await send("bare"), await withPhoto("last")];
    await db.mergeMessages({
      conversationId,
      sourceMessageIds: sources.map((source) => source.id),
      text: "all",
    });
    await remove(deleted);
    // sourceCount still counts the deleted source, while mergedAssets skips it, along with the
    // source that has no attachment.
    expect(await db.messages.getLatestMessages(conversationId, 10)).toMatchObject([
      {
        merge: { mode: "collapse", sourceCount: 4, originalsGone: false },
        mergedAssets: [{ assets: [{ displayName: "first" }] }, { assets: [{ displayName: "last" }] }],
      },
    ]);
    // The first source is already deleted; originalsGone turns true only when the others have gone
    // as well.
    for (const source of sources.slice(1)) await remove(source);
    expect(await db.messages.getLatestMessages(conversationId, 10)).toMatchObject([
      { merge: { originalsGone: true } },
    ]);
  });
});

test("a window holds the live neighbours of its target, oldest first", async () => {
  const { db, conversationId, send, remove } = await openTestConversation();
  await send("a");
  const deleted = await remove(await send("deleted"));
  const { id } = await send("b");
  for (const text of ["c", "d", "e"]) await send(text);
  // A radius of 2 would allow two older messages, but only "a" is live before "b", so the target
  // stands at index 1. On the newer side "c" and "d" fit and "e" doesn't.
  const window = await db.messages.getWindowAroundMessage(id, 2, { conversationId });
  expect([window?.messages.map((message) => message.text).join(""), window?.targetIndex]).toEqual([
    "abcd",
    1,
  ]);
  expect(await db.messages.getWindowAroundMessage(deleted.id)).toBeNull();
  // The target exists, but in a conversation other than the one asked for.
  expect(await db.messages.getWindowAroundMessage(id, 2, { conversationId: "other" })).toBeNull();
  await db.conversations.softDeleteConversation(conversationId);
  expect(await db.messages.getWindowAroundMessage(id)).toBeNull();
});

describe("days", () => {
  const day = (startInstant: number, endInstant = startInstant + 100) => ({ startInstant, endInstant });

  async function withMessagesAt(times: number[]) {
    const { db, conversationId } = await openTestConversation();
    for (const createdAt of times) {
      await db.messages.createMessage({ conversationId, authorId: db.localUserId, text: "x", createdAt });
    }
    return { messages: db.messages, conversationId };
  }

  // The times are given out of order, so the answer must go by time and not by insertion. A
  // message inside the day beats a nearer-looking 99; 80 and 220 are equally far and the earlier
  // wins; 210 is nearer to its edge than 70.
  test.each([
    [[99, 150, 100], 100],
    [[80, 220], 80],
    [[70, 210], 210],
    [[10, 20], 20],
    [[900, 800], 800],
    [[], undefined],
  ])("among messages at %j, the day from 100 to 200 leads to %j", async (times, found) => {
    const { messages, conversationId } = await withMessagesAt(times);
    expect((await messages.findMessageForDay(conversationId, day(100)))?.createdAt).toBe(found);
  });

  test("a day holds its first instant and not its end, and malformed days are refused", async () => {
    const { messages, conversationId } = await withMessagesAt([100]);
    const presence = (days: ReturnType<typeof day>[]) => messages.getMessageDayPresence(conversationId, days);
    // The message at 100 is the end of the first day and the start of the second, and counts for
    // the second alone.
    expect(await presence([day(0), day(100), day(200)])).toEqual([false, true, false]);
    // These 32 days adjoin without a gap, so only their number can be what is refused.
    await expect(presence(Array.from({ length: 32 }, (_, index) => day(index * 100)))).rejects.toThrow(
      RangeError,
    );
    await expect(presence([day(0), day(101)])).rejects.toThrow("Non-contiguous message days");
    await expect(presence([day(5, 5)])).rejects.toThrow("Invalid message day range");
  });
});

/**
 * Fills the root page of a table or index with zeros through SQLite's page table, keeping the
 * page's length. Whatever is reached through that page can then no longer be read.
 */
const destroy = (name: string) => `UPDATE sqlite_dbpage SET data = zeroblob(length(data))
  WHERE pgno = (SELECT rootpage FROM sqlite_schema WHERE name = '${name}')`;

// Foreign keys are switched off first so that dropping the tables doesn't touch the messages. The
// other two cases each destroy one index, leaving the other for salvageMessages to find the rows
// by.
test.each([
  [
    "what belongs to them",
    "PRAGMA foreign_keys = off; DROP TABLE message_relations; DROP TABLE message_text_marks",
  ],
  ["the index of their conversation", destroy("idx_messages_conversation_time")],
  ["the index of their times", destroy("idx_messages_created_at")],
])("what is left of the messages can be read without %s", async (_, damage) => {
  const { db, driver, conversationId, send } = await openTestConversation();
  await send("one");
  await send("two");
  await driver.execAsync(damage);
  const salvaged = await db.messages.salvageMessages(conversationId);
  expect(salvaged.map(({ text }) => text)).toEqual(["one", "two"]);
  // Now the table itself is unreadable: no index can help, and the salvage must fail rather than
  // answer an empty list.
  await driver.execAsync(destroy("messages"));
  await expect(db.messages.salvageMessages(conversationId)).rejects.toThrow("no message is left");
});
