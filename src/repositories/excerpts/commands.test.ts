/*
 * Runs the excerpt commands on messages in a scene: deriving, moving and highlighting. Most cases
 * take the word "two" out of one fixed text, so the offsets can be followed by hand. The tests
 * check the returned source and conversation, the marks and mentions that had to shift, and the
 * events. The last one goes through the refusals and expects that none of them emitted anything.
 */
import { expect, test } from "vitest";
import { marksOf } from "@/testing/marks";
import { openScene } from "@/testing/scenes";

/**
 * The words lie at 0-3, 4-7 and 8-14, with the end exclusive; the whole text is 14 long.
 */
const TEXT = "one two @three";
const two = (messageId: string) => ({ messageId, start: 4, end: 7, excerpt: "two" });

test("an excerpt of a message or a document starts a new conversation", async () => {
  const { db, home, send, asset, texts } = await openScene();
  const messageId = await send(TEXT);
  // Deriving leaves the source untouched, so an archived conversation is no obstacle, unlike for a
  // move or a highlight.
  await db.conversations.archiveConversation(home);
  const derived = await db.deriveExcerpt({ ...two(messageId), title: " New " });
  expect(derived).toMatchObject({ conversation: { title: "New" }, source: { text: TEXT, editedAt: null } });
  expect(await texts(derived.conversation.id)).toEqual(["two"]);

  expect(await db.deriveAssetExcerpt({ assetId: await asset(), excerpt: " quoted " })).toMatchObject({
    conversation: { title: null },
    message: { text: "quoted" },
  });
  await expect(db.deriveAssetExcerpt({ assetId: "none", excerpt: "x" })).rejects.toMatchObject({
    name: "AssetNotFoundError",
  });
});

test("a moved excerpt leaves its message joined, with marks and mentions on their words", async () => {
  const { db, events, send, texts } = await openScene();
  const messageId = await send(TEXT, { marks: [{ start: 8, end: 14, type: "bold" }] });
  await db.plan.saveMentions(messageId, [{ start: 8, end: 14, targetMessageId: messageId, label: "three" }]);
  events.length = 0;
  const { conversation, source } = await db.moveExcerpt({
    ...two(messageId),
    destinationConversationId: null,
  });

  // The destination is made first, then the source is cut, then the excerpt is posted. Replacing
  // the marks adds no event of its own.
  expect(events.map(({ type }) => type)).toEqual([
    "conversation.created",
    "message.updated",
    "message.created",
  ]);
  // "two" and one of the spaces around it are gone, four characters in all, so 8-14 becomes 4-10.
  expect(source).toMatchObject({ text: "one @three", marks: [{ start: 4, end: 10 }] });
  expect(await db.plan.mentionsOf(messageId)).toMatchObject([{ start: 4, end: 10 }]);
  expect(await texts(conversation.id)).toEqual(["two"]);
});

// A mark behind the cut shifts, one across it shrinks, and one wholly inside it, like the italic,
// disappears. In the second row 0-13 loses four characters and ends at 9. In the last row the cut
// leaves three line breaks in a row, which become one, so the bold moves by five, from 9-12 to
// 4-7.
test.each([
  ["one two three", "bold 8-13", "one three", "bold 4-9"],
  ["one two three", "bold 0-13", "one three", "bold 0-9"],
  ["one two three", "bold 0-7, italic 4-7", "one three", "bold 0-3"],
  ["one\ntwo\n\ntwo", "bold 9-12", "one\ntwo", "bold 4-7"],
])("moving the second word out of %j with %s", async (before, marks, text, expected) => {
  const { db, send } = await openScene();
  const messageId = await send(before, { marks: marksOf(marks) });
  const { source } = await db.moveExcerpt({ ...two(messageId), destinationConversationId: null });
  expect(source).toMatchObject({ text, marks: marksOf(expected) });
});

test("a highlight toggles without counting as an edit, also on the guide's messages", async () => {
  const { db, home } = await openScene();
  const { id } = await db.guide.say({ conversationId: home, text: TEXT });
  // With only the "t" highlighted, the next toggle has to fill up the range and not clear it. The
  // result is one mark over 4-7.
  await db.markExcerpt({ messageId: id, start: 4, end: 5, excerpt: "t" });
  expect(await db.markExcerpt(two(id))).toEqual({ marked: true });
  expect(await db.messages.getMessage(id)).toMatchObject({
    editedAt: null,
    marks: [{ start: 4, end: 7, type: "highlight" }],
  });
  expect(await db.markExcerpt(two(id))).toEqual({ marked: false });
});

test("a refused excerpt changes nothing", async () => {
  const { db, home, events, send, conversation } = await openScene();
  const archived = await conversation();
  const [own, editing] = [await send(TEXT), await send(TEXT)];
  const inArchive = await send(TEXT, { conversationId: archived });
  const guides = (await db.guide.say({ conversationId: home, text: TEXT })).id;
  await db.editSessions.upsertEditSession({ conversationId: home, messageId: editing, text: "x" });
  await db.conversations.archiveConversation(archived);
  events.length = 0;
  const unavailable = (reason: string) => ({ name: "ExcerptUnavailableError", reason });

  // Each change is laid over an otherwise valid move. `slice` would cut 4.5 down to 4 and 99 down
  // to 14 and still return the expected words, so only the range check can refuse those two. The
  // single space does match its source and fails later, as a message without text.
  const moves: [object, object][] = [
    [{ excerpt: "too" }, { name: "ExcerptStaleError", messageId: own }],
    [{ start: 4.5 }, { name: "ExcerptStaleError" }],
    [{ start: 8, end: 99, excerpt: "@three" }, { name: "ExcerptStaleError" }],
    [{ start: 3, end: 4, excerpt: " " }, { name: "EmptyMessageError" }],
    [{ start: 0, end: 14, excerpt: TEXT }, { name: "ExcerptWouldEmptyMessageError" }],
    [{ messageId: "none" }, unavailable("source")],
    [{ messageId: guides }, unavailable("not_author")],
    [{ messageId: inArchive }, unavailable("archived")],
    [{ messageId: editing }, unavailable("editing")],
    [{ destinationConversationId: archived }, unavailable("destination")],
  ];
  for (const [change, error] of moves) {
    await expect(
      db.moveExcerpt({ ...two(own), destinationConversationId: null, ...change }),
    ).rejects.toMatchObject(error);
  }
  // Highlighting shares the checks for archived and open edits, but not the one for the author.
  await expect(db.markExcerpt(two(inArchive))).rejects.toMatchObject(unavailable("archived"));
  await expect(db.markExcerpt(two(editing))).rejects.toMatchObject(unavailable("editing"));
  expect(events).toEqual([]);
});
