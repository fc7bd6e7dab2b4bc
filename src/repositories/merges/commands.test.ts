/*
 * Runs merges and their undo against a scene's database: what is shown and announced, which
 * sources are refused and why, and what is left after deletions. Each test opens its own scene,
 * sends messages and merges them, either through `db.mergeMessages` or through the scene's shorter
 * `merge`. Refusals are matched by error name and reason, since callers tell the cases apart by
 * these.
 */
import { expect, test } from "vitest";
import { openScene } from "@/testing/scenes";

test("a merge hides its sources behind the combined message, and its undo brings them back", async () => {
  const { db, home, send, texts, eventsOf, events } = await openScene();
  const [a, b] = [await send("a"), await send("b")];
  // Drops the events of the two sends, so that the list below holds those of the merge alone.
  events.length = 0;
  const merge = await db.mergeMessages({
    conversationId: home,
    sourceMessageIds: [b, a],
    text: "\n# Both\n",
  });

  expect(events.map((event) => event.type)).toEqual(["message.created", "merge.created"]);
  // The sources were given as b, a and come back in the order of the conversation. The heading's
  // syntax and the outer line breaks are gone, so its mark covers 0–4 of "Both".
  expect(merge).toMatchObject({
    mode: "collapse",
    sourceMessageIds: [a, b],
    message: { marks: [{ start: 0, end: 4, type: "heading" }], merge: { sourceCount: 2 } },
  });
  expect(await texts()).toEqual(["Both"]);

  // An edit that is still open on the combined message must not block the undo.
  await db.editSessions.upsertEditSession({ conversationId: home, messageId: merge.message.id, text: "x" });
  expect(await eventsOf(() => db.undoMerge(merge))).toEqual(["message.deleted", "merge.removed"]);
  expect(await texts()).toEqual(["a", "b"]);
  await expect(db.undoMerge(merge)).rejects.toMatchObject({ name: "MergeNotFoundError" });
});

test("a combination keeps the only text of originals that were deleted", async () => {
  const { db, home, send } = await openScene();
  const sourceMessageIds = [await send("a"), await send("b")];
  const merge = await db.mergeMessages({ conversationId: home, sourceMessageIds, text: "both" });
  await db.marks.setMessageMark(merge.message.id, "favorite", true);
  for (const messageId of sourceMessageIds) await db.deleteMessage({ messageId });
  // With both originals deleted, an undo would remove the last copy of their text. The list below
  // reports a null `mergeId` for the same reason.
  await expect(db.undoMerge(merge)).rejects.toMatchObject({ reason: "deleted" });
  expect(await db.marks.getConversationMarks(home)).toMatchObject({
    favorites: [{ text: "both", mergeId: null }],
  });
});

test("code that is already marked as code is combined as it stands", async () => {
  const { db, home, send } = await openScene();
  const text = "# not a heading\n- x";
  // The mark spans the whole text, so "#" and "-" are content and must not turn into a heading and
  // a list.
  const marks = [{ start: 0, end: text.length, type: "codeblock" as const }];
  const sourceMessageIds = [await send(text, { marks }), await send("b")];
  const { message } = await db.mergeMessages({ conversationId: home, sourceMessageIds, text, marks });
  expect(message.text).toBe(text);
});

test("the combined message takes the earliest favourite and pin of its sources", async () => {
  const { db, home, clock, send, merge } = await openScene();
  const [a, b] = [await send("a"), await send("b")];
  for (const [id, kind, at] of [
    [a, "favorite", 5],
    [b, "favorite", 3],
    [a, "pin", 7],
  ] as const) {
    // The favourites are set at 5 and 3, so 3 wins; the only pin is from 7.
    clock.set(at);
    await db.marks.setMessageMark(id, kind, true);
  }
  const { mergeId, message } = await merge(a, b);
  const messageId = message.id;
  expect(await db.marks.getConversationMarks(home)).toMatchObject({
    favorites: [{ messageId, markedAt: 3, mergeId }],
    pins: [{ messageId, markedAt: 7 }],
  });
});

test("bad sources are refused by their reason, and nothing is written", async () => {
  const { db, home, send, merge, conversation, texts } = await openScene();
  const [a, b, c, d, gone] = [
    await send("a"),
    await send("b"),
    await send("c"),
    await send("d"),
    await send("x"),
  ];
  const foreign = await send("f", { conversationId: await conversation() });
  await db.deleteMessage({ messageId: gone });
  // Makes c and d collapsed sources, which sets up the "already_merged" case.
  await merge(c, d);
  // The count is judged before the duplicates: 51 copies of one id give "too_many". Reasons that
  // concern the number of sources carry no message id, the others name the message at fault.
  const cases: [string[], string, string | null][] = [
    [[a], "too_few", null],
    [Array(51).fill(a), "too_many", null],
    [[a, a, b], "duplicate", a],
    [[a, "none"], "not_found", "none"],
    [[a, gone], "deleted", gone],
    [[a, foreign], "other_conversation", foreign],
    [[a, c], "already_merged", c],
  ];
  for (const [ids, reason, messageId] of cases) {
    await expect(merge(...ids)).rejects.toMatchObject({
      name: "MergeSourcesInvalidError",
      reason,
      messageId,
    });
  }
  // Breaks two rules at once, blank text and a single source; the text is judged first.
  await expect(
    db.mergeMessages({ conversationId: home, sourceMessageIds: [a], text: " " }),
  ).rejects.toMatchObject({
    name: "EmptyMessageError",
  });
  // "combined" comes from the merge of c and d during the setup, so the refused calls have added
  // nothing.
  expect(await texts()).toEqual(["a", "b", "combined"]);
});

test("an archived conversation refuses a merge and its undo", async () => {
  const { db, home, send, merge } = await openScene();
  const [a, b] = [await send("a"), await send("b")];
  // Merged before the archiving, so that there is something to undo.
  const earlier = await merge(await send("c"), await send("d"));
  await db.conversations.archiveConversation(home);
  const refusal = { name: "MergeConversationUnavailableError", conversationId: home };
  await expect(merge(a, b)).rejects.toMatchObject(refusal);
  await expect(db.undoMerge(earlier)).rejects.toMatchObject(refusal);
});

test("provenance keeps the chosen order and follows deletions", async () => {
  const { db, home, send, asset, trash, eventsOf } = await openScene();
  const photo = await asset();
  const [a, b] = [await send("a", { assetIds: [photo] }), await send("b")];
  const merge = await db.mergeMessages({
    conversationId: home,
    sourceMessageIds: [b, a],
    text: "both",
    sourceOrder: "selection",
  });
  const provenance = () => db.merges.getMergeProvenance(merge.message.id);
  expect(await provenance()).toMatchObject({ mergeId: merge.mergeId, conversationId: home, active: true });
  // Provenance is looked up by the combined message; one of its sources finds nothing.
  expect(await db.merges.getMergeProvenance(a)).toBeNull();

  // Deleting the combined message doesn't erase the merge: its sources can still be read, marked
  // as inactive.
  await db.deleteMessages({ conversationId: home, messageIds: [b, merge.message.id] });
  expect(await provenance()).toMatchObject({
    active: false,
    sources: [
      { messageId: b, position: 0, available: false, message: null },
      { messageId: a, position: 1, available: true, message: { assets: [{ id: photo }] } },
    ],
  });
  await trash(home);
  expect(await provenance()).toBeNull();
  await db.restoreConversations({ conversationIds: [home] });
  // The combined message is already deleted, so no second "message.deleted" is announced, and the
  // loss of b doesn't stop the undo.
  expect(await eventsOf(() => db.undoMerge(merge))).toEqual(["merge.removed"]);
});

test("combining resolves only the syntax that was typed into the prefilled text", async () => {
  const { db, home, send } = await openScene();
  const sourceMessageIds = [await send("#1 fan"), await send("_init_.py")];
  const { message } = await db.mergeMessages({
    conversationId: home,
    sourceMessageIds,
    prefilledText: "#1 fan\n\n_init_.py",
    text: "#1 fan of\n_init_.py *now*",
  });
  // The "#" and underscores were in the prefilled text and stay literal, while the typed asterisks
  // become bold. "now" starts at 20, after 9 characters, a line break, 9 more and a space.
  expect(message).toMatchObject({
    text: "#1 fan of\n_init_.py now",
    marks: [{ start: 20, end: 23, type: "bold" }],
  });
});
