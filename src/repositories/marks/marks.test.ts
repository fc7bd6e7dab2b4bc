/*
 * Runs the marks of messages and documents against a scene's database. Message marks are checked
 * for their events, their conversation log and the order of their lists, document marks for how
 * toggles split ranges and which ranges are refused. The scene's clock is moved by hand, so
 * marking times can be compared exactly.
 */
import { expect, test } from "vitest";
import { TEXT_MARK_TYPES } from "@/domain";
import { openScene } from "@/testing/scenes";
import type { MessageMarkKind } from "./records";

test("only a real change of a mark is logged and announced", async () => {
  const { db, home, clock, send, trash, eventsOf } = await openScene();
  // The emoji take two UTF-16 units each, which shows whether the excerpt is cut by code points.
  const messageId = await send(`a \n b${"🙂".repeat(100)}`);
  // Archiving first shows that an archived conversation still accepts marks.
  await db.conversations.archiveConversation(home);
  const set = (kind: string, on: boolean) =>
    eventsOf(() => db.marks.setMessageMark(messageId, kind as MessageMarkKind, on));
  const markedAt = clock.now();

  expect(await set("favorite", true)).toEqual(["message.marked"]);
  clock.advance();
  // The clock has moved on, so a second insert that replaced the first would show up as a later
  // `markedAt` below.
  expect([await set("favorite", true), await set("pin", false)]).toEqual([[], []]);
  expect((await db.marks.getConversationMarks(home)).favorites).toMatchObject([{ messageId, markedAt }]);
  await set("favorite", false);
  // "a b" is 3 code points, which leaves room for 77 emoji of the 80.
  expect(await db.conversationEvents.listConversationEvents(home)).toMatchObject([
    { kind: "message_favorited", messageId, excerpt: `a b${"🙂".repeat(77)}` },
    { kind: "message_unfavorited" },
  ]);

  // The cast in `set` lets an unknown kind through to the table's own constraint.
  await expect(set("star", true)).rejects.toThrow(/CHECK/);
  await trash(home);
  await expect(set("pin", true)).rejects.toMatchObject({ name: "MessageNotFoundError", messageId });
});

test("favourites list by their marking, pins by their place; deleted messages are left out", async () => {
  const { db, home, clock, send, asset } = await openScene();
  const [a, b, gone] = [await send("a", { assetIds: [await asset()] }), await send("b"), await send("gone")];
  // The pins are marked b before a but expected as a, b, while the favourites come back newest
  // first.
  for (const [kind, ids] of [
    ["favorite", [a, b, gone]],
    ["pin", [b, a]],
  ] as const) {
    for (const id of ids) {
      clock.advance();
      await db.marks.setMessageMark(id, kind, true);
    }
  }
  await db.deleteMessage({ messageId: gone });
  expect(await db.marks.getConversationMarks(home)).toMatchObject({
    favorites: [{ text: "b" }, { text: "a" }],
    pins: [{ text: "a", media: { kind: "image", count: 1 } }, { text: "b" }],
  });
});

test("a document's highlights toggle over valid ranges only", async () => {
  const { db, asset } = await openScene();
  const file = await asset({ kind: "file" });
  const toggle = (start: number, end: number, assetId = file) =>
    db.assetTextMarks.toggle(assetId, { start, end }, "highlight", "some text");
  const highlight = (start: number, end: number) => ({ start, end, type: "highlight" });

  expect(await toggle(0, 9)).toEqual({ marked: true, marks: [highlight(0, 9)] });
  expect((await toggle(4, 5)).marked).toBe(false);
  // The text is 9 units long, so an end of 10 lies just outside it.
  for (const [start, end] of [
    [0, 10],
    [2, 2],
    [-1, 2],
    [0.5, 2],
  ] as const) {
    await expect(toggle(start, end)).rejects.toMatchObject({ name: "InvalidAssetTextMarkError" });
  }
  await expect(toggle(0, 1, "none")).rejects.toMatchObject({ name: "AssetNotFoundError" });
  expect(await db.assetTextMarks.list(file)).toEqual([highlight(0, 4), highlight(5, 9)]);
  await db.assetTextMarks.clear(file);
  expect(await db.assetTextMarks.list(file)).toEqual([]);
});

test("messages and documents hold every type of text mark", async () => {
  const { db, send, asset } = await openScene();
  const file = await asset({ kind: "file" });
  // The marks of the document pile up on the same character, so the final count also shows that no
  // type displaces another.
  for (const type of TEXT_MARK_TYPES) {
    await send("a", { marks: [{ start: 0, end: 1, type }] });
    await db.assetTextMarks.toggle(file, { start: 0, end: 1 }, type, "a");
  }
  expect(await db.assetTextMarks.list(file)).toHaveLength(TEXT_MARK_TYPES.length);
});
