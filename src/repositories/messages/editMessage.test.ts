/*
 * Runs edits and deletions against a test conversation and checks the stored text, marks,
 * mentions, edit sessions and events. Sending emits events too, so tests that look at events call
 * takeEvents once beforehand to empty the list.
 */
import { expect, test } from "vitest";
import { EmptyMessageError, MessageNotFoundError, MessageTooLongError, type TextMark } from "@/domain";
import { openTestConversation } from "@/testing/conversation";

const bold = (start: number, end: number): TextMark => ({ start, end, type: "bold" });

// The stored mark covers "two" at 4 to 7. It grows to 11 as the word becomes "twofold"; a given
// mark at 2 to 5 moves back by the two trimmed spaces to 0 to 3; and an empty list, unlike
// undefined, removes the mark.
test.each([
  ["carries the stored marks", "one twofold", undefined, [bold(4, 11)]],
  ["moves given marks with the trim", "  one two", [bold(2, 5)], [bold(0, 3)]],
  ["drops all marks for an empty list", "one two", [], undefined],
])("an edit %s", async (_, text, marks, expected) => {
  const { db, clock, send, indexed, takeEvents } = await openTestConversation();
  const { id } = await send("one two", { marks: [bold(4, 7)] });
  clock.advance();
  takeEvents();
  const edited = await db.editMessage({ messageId: id, text, marks });
  expect([edited.text, edited.marks, edited.editedAt]).toEqual([text.trim(), expected, clock.now()]);
  expect(await indexed("message_text")).toEqual([text.trim()]);
  expect(takeEvents()).toEqual(["message.updated"]);
});

test("an edit that changes nothing only ends the edit session", async () => {
  const { db, conversationId, send, takeEvents } = await openTestConversation();
  const marks: TextMark[] = [
    { start: 0, end: 2, type: "italic" },
    { start: 0, end: 5, type: "heading" },
  ];
  const sent = await send("Title", { marks });
  await db.editSessions.upsertEditSession({ conversationId, messageId: sent.id, text: "Tit" });
  takeEvents();
  // The trailing space is trimmed away, so the text equals the stored one and the stored marks
  // carry over.
  expect(await db.editMessage({ messageId: sent.id, text: "Title " })).toEqual(sent);
  // Marks that are given take the other way through editMessage, by trimWithMarks, and must still
  // count as no change.
  expect(await db.editMessage({ messageId: sent.id, text: "Title", marks })).toEqual(sent);
  expect(takeEvents()).toEqual([]);
  expect(await db.editSessions.getEditSession(conversationId)).toBeNull();
});

test("an edit is refused for a bad text and for a message that is gone", async () => {
  const { db, send, remove } = await openTestConversation();
  const sent = await send("Hello");
  const edit = (text: string, messageId = sent.id) => db.editMessage({ messageId, text });
  await expect(edit(" ")).rejects.toThrow(EmptyMessageError);
  await expect(edit("a".repeat(10_001))).rejects.toThrow(MessageTooLongError);
  await expect(edit("x", "missing")).rejects.toThrow(MessageNotFoundError);
  await remove(sent);
  // The text equals the stored one, so this passes only because the check for deletion comes
  // before the one for an unchanged text.
  await expect(edit("Hello")).rejects.toThrow(MessageNotFoundError);
});

// Offsets count UTF-16 units: the emoji takes two, which puts the mention after it at 3. A mention
// goes when its name is changed or removed, and also when the name stood twice and only one is
// left.
test.each([
  ["see @Plan now", "see @Plan tomorrow", 4],
  ["see @Plan now", "do see @Plan now", 7],
  ["see @Plan now", "😀 @Plan later", 3],
  ["see @Plan now", "see @Plot now", null],
  ["see @Plan now", "see now", null],
  ["see @Plan or @Plan", "@Plan!", null],
])("a mention in %j starts, after the edit to %j, at %j", async (before, after, start) => {
  const { db, send } = await openTestConversation();
  const targetMessageId = (await send("Plan")).id;
  const { id } = await send(before);
  await db.plan.saveMentions(id, [{ start: 4, end: 9, targetMessageId, label: "Plan" }]);
  await db.editMessage({ messageId: id, text: after });
  expect(await db.plan.mentionsOf(id)).toMatchObject(start === null ? [] : [{ start, end: start + 5 }]);
});

test.each([
  ["@Week 12", [[0, "Week 12"]]],
  [
    "@Week 12 @Week 1",
    [
      [0, "Week 12"],
      [9, "Week 1"],
    ],
  ],
  [
    "In @Week 1 and @Week 12.",
    [
      [3, "Week 1"],
      [15, "Week 12"],
    ],
  ],
])("after an edit to %j each mention stands where its whole name does", async (text, expected) => {
  const { db, send } = await openTestConversation();
  const [{ id: one }, { id: twelve }] = [await send("Week 1"), await send("Week 12")];
  const { id } = await send("@Week 1 @Week 12");
  await db.plan.saveMentions(id, [
    { start: 0, end: 7, targetMessageId: one, label: "Week 1" },
    { start: 8, end: 16, targetMessageId: twelve, label: "Week 12" },
  ]);
  await db.editMessage({ messageId: id, text });
  expect((await db.plan.mentionsOf(id)).map(({ start, label }) => [start, label])).toEqual(expected);
});

test("deleting a combined message shows its sources again and ends its edit, and deleting it twice does nothing", async () => {
  const { db, driver, clock, conversationId, send, remove, takeEvents } = await openTestConversation();
  const sourceMessageIds = [(await send("a")).id, (await send("b")).id];
  await db.mergeMessages({ conversationId, sourceMessageIds, text: "ab" });
  // Only the combined message is visible, because its two sources are hidden while the merge
  // stands.
  const [combined, ...others] = await db.messages.getLatestMessages(conversationId, 10);
  if (!combined) throw new Error("nothing was combined");
  expect(others).toEqual([]);
  takeEvents();

  await db.editSessions.upsertEditSession({ conversationId, messageId: combined.id, text: "unsaved" });
  const deleted = await remove(combined);
  // Asked of the table, because the repository's own read would sweep the row away.
  expect(await driver.getAllAsync("SELECT * FROM edit_sessions")).toEqual([]);
  expect(deleted.deletedAt).toBe(clock.now());
  // With the clock moved on, a second deletion that wrote anything would show a later time and
  // differ from the first answer.
  clock.advance();
  expect(await remove(combined)).toEqual(deleted);
  // One pair of events for two calls: the second call emitted nothing.
  expect(takeEvents()).toEqual(["message.deleted", "merge.deactivated"]);
  expect(await db.messages.getLatestMessages(conversationId, 10)).toMatchObject([
    { text: "a", mergedInto: null },
    { text: "b", mergedInto: null },
  ]);
  await expect(remove({ id: "missing" })).rejects.toThrow(MessageNotFoundError);
});
