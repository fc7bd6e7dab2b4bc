/*
 * Runs the three kinds of unsent text against a test database: compose drafts, edit sessions and
 * focus drafts. The tests move the clock by hand, so that creation times, update times and the
 * order of lists can be compared exactly.
 */
import { expect, test } from "vitest";
import { MessageNotFoundError } from "@/domain";
import { openTestConversation } from "@/testing/conversation";

test("a compose draft keeps its first time, and search follows it while its conversation is live", async () => {
  const { db, clock, conversationId, indexed, takeEvents } = await openTestConversation();
  const first = await db.drafts.upsertDraft({ conversationId, text: "one" });
  clock.advance();
  const change = {
    conversationId,
    text: "two",
    mode: "reply",
    targetMessageId: "m",
    marksJson: "[]",
  } as const;
  const second = await db.drafts.upsertDraft(change);
  // The second write replaces every field but the creation time, which is still that of the first,
  // before the clock moved.
  expect(second).toEqual({ ...change, createdAt: first.createdAt, updatedAt: clock.now() });
  expect(await db.drafts.getDraft(conversationId)).toEqual(second);
  expect(await indexed("draft_text")).toEqual(["two"]);

  await db.drafts.deleteDraft(conversationId);
  await db.drafts.deleteDraft(conversationId);
  // Two upserts and the first deletion make three events. The second deletion finds no row and
  // adds none.
  expect(takeEvents()).toEqual(Array(3).fill("draft.updated"));
  expect(await indexed("draft_text")).toEqual([]);

  await db.conversations.softDeleteConversation(conversationId);
  expect(await db.drafts.upsertDraft({ conversationId, text: "late" })).toMatchObject({ text: "late" });
  expect(await indexed("draft_text")).toEqual([]);
  // The insert itself fails for a conversation that doesn't exist, unlike one in the trash, whose
  // row is still there to refer to.
  await expect(db.drafts.upsertDraft({ conversationId: "none", text: "x" })).rejects.toThrow(/FOREIGN KEY/);
});

test("an edit session lasts only as long as its message", async () => {
  const { db, driver, conversationId, send } = await openTestConversation();
  const edit = { conversationId, messageId: (await send("Hello")).id, text: "Hel" };
  const other = await db.conversations.createConversation({});
  // The message exists, but in the first conversation, so the pair is refused.
  await expect(db.editSessions.upsertEditSession({ ...edit, conversationId: other.id })).rejects.toThrow(
    MessageNotFoundError,
  );
  await db.editSessions.upsertEditSession({ ...edit, text: "H" });
  // Replaces "H" with "Hel" in the same row.
  await db.editSessions.upsertEditSession(edit);
  expect(await db.editSessions.getEditSession(conversationId)).toMatchObject({ ...edit, marksJson: null });

  await db.messages.softDeleteMessage(edit.messageId);
  expect(await db.editSessions.getEditSession(conversationId)).toBeNull();
  // The read above has deleted the row, not just hidden it.
  expect(await driver.getAllAsync("SELECT * FROM edit_sessions")).toEqual([]);
  await expect(db.editSessions.upsertEditSession(edit)).rejects.toThrow(MessageNotFoundError);
});

test("a message has one focus draft of each kind", async () => {
  const { db, clock, conversationId, send } = await openTestConversation();
  const { focusDrafts } = db;
  const originMessageId = (await send("Hello")).id;
  await focusDrafts.upsertFocusDraft({ conversationId, originMessageId, text: "first" });
  await focusDrafts.upsertFocusDraft({ conversationId, originMessageId, text: "answer" });
  // The list puts the latest first. Without this step both drafts would have the same time and the
  // same message, and the kind in descending order would put "reply" before "continue".
  clock.advance();
  await focusDrafts.upsertFocusDraft({ conversationId, originMessageId, text: "further", kind: "continue" });
  expect(await focusDrafts.getFocusDraft(conversationId, originMessageId)).toMatchObject({ text: "answer" });
  expect(await focusDrafts.listFocusDrafts(conversationId)).toMatchObject([
    { kind: "continue" },
    { kind: "reply" },
  ]);

  // With no kind given, this deletes the "reply" draft and leaves the other.
  await focusDrafts.deleteFocusDraft(conversationId, originMessageId);
  expect(await focusDrafts.listFocusDrafts(conversationId)).toEqual([
    { kind: "continue", originMessageId, updatedAt: clock.now() },
  ]);
});
