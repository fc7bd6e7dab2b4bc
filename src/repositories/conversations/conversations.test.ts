/*
 * Exercises conversations through a test database: their titles, trash, home list order, previews
 * and event log. `openTestConversation` supplies one conversation titled "Notes" along with
 * helpers to send and remove messages, read the indexed texts and take the events announced so
 * far. Because taking events also clears them, a test calls `takeEvents` once to discard its setup
 * and again to check what followed.
 */
import { describe, expect, test } from "vitest";
import { openTestConversation } from "@/testing/conversation";
import { ConversationNotFoundError } from "../errors";
import { recordConversationEvent } from "./eventLog";

describe("conversations", () => {
  test.each([
    ["  Garden ", "Garden"],
    [" \n", null],
    [undefined, null],
  ])("the title %j is stored as %j", async (title, stored) => {
    const { db, indexed, takeEvents } = await openTestConversation();
    const created = await db.conversations.createConversation({ title });
    expect(created.title).toBe(stored);
    // A strict comparison, so the object that `createConversation` assembles must match the stored
    // row field by field, nulls included.
    expect(await db.conversations.getConversation(created.id)).toStrictEqual(created);
    expect(await indexed("conversation_title")).toEqual(stored ? ["Notes", stored] : ["Notes"]);
    expect(takeEvents()).toEqual(["conversation.created"]);
  });

  test("every rename is announced, and only a real one is logged", async () => {
    const { db, conversationId, indexed, takeEvents } = await openTestConversation();
    // " Notes" trims to the title already held, "Ideas" is a real change, and " " becomes null,
    // which is another. That makes three announcements but two log entries.
    for (const title of [" Notes", "Ideas", " "])
      await db.conversations.renameConversation(conversationId, title);
    expect(takeEvents()).toEqual(Array(3).fill("conversation.updated"));
    expect(await db.conversationEvents.listConversationEvents(conversationId)).toMatchObject([
      { kind: "conversation_renamed", title: "Ideas", excerpt: null, messageId: null },
      { kind: "conversation_renamed", title: null },
    ]);
    // Renaming to nothing takes the title out of the index altogether.
    expect(await indexed("conversation_title")).toEqual([]);
  });

  test("one in the trash leaves search and the lists, and takes no change", async () => {
    const { db, conversationId: id, send, indexed, takeEvents } = await openTestConversation();
    const { conversations } = db;
    await send("Hello");
    await conversations.renameConversation(id, "Ideas");
    // Discards the events of the message and the rename, so that the deletion alone should remain
    // below.
    takeEvents();
    await conversations.softDeleteConversation(id);
    // Wrapped in functions so that each change starts only after the one before it has been
    // refused.
    for (const change of [
      () => conversations.renameConversation(id, "Other"),
      () => conversations.pinConversation(id),
      () => conversations.archiveConversation(id),
      () => conversations.softDeleteConversation(id),
    ]) {
      await expect(change()).rejects.toThrow(ConversationNotFoundError);
    }
    // Resolves without an error, and the next check shows that it announces nothing either.
    await conversations.touchConversation(id, 1);
    expect(takeEvents()).toEqual(["conversation.deleted"]);
    expect(await conversations.getConversation(id)).toBeNull();
    expect(await db.conversationList.listConversations({ includeArchived: true })).toEqual([]);
    // The rename above did write an entry, so an empty list shows that the log hides those of a
    // trashed conversation.
    expect(await db.conversationEvents.listConversationEvents(id)).toEqual([]);
    expect(await indexed("message_text")).toEqual([]);
  });
});

describe("the home list", () => {
  test("orders by pin time, then activity, then id, and hides the archived unless asked", async () => {
    const { db, clock, conversationId } = await openTestConversation();
    const { conversations } = db;
    // All five share the creation time 5, so the id decides between them wherever nothing else
    // does.
    for (const id of ["a", "b", "c", "d", "e"]) await conversations.createConversation({ id, createdAt: 5 });
    await conversations.touchConversation("a", 6);
    // Below the current 5, so it must change nothing: "c" stays level with "b" and precedes it by
    // id alone.
    await conversations.touchConversation("c", 4);
    await conversations.pinConversation("e");
    // Without this step "d" and "e" would be pinned at the same time, and the id would settle
    // their order instead of the pin time.
    clock.advance();
    await conversations.pinConversation("d");
    await conversations.archiveConversation(conversationId);
    // Both repositories share `LISTED_IN_HOME_ORDER`, so they must give the same order.
    for (const list of [conversations, db.conversationList]) {
      const idsOf = async (includeArchived: boolean) =>
        (await list.listConversations({ includeArchived })).map((row) => row.id);
      expect(await idsOf(false)).toEqual(["d", "e", "a", "c", "b"]);
      expect(await idsOf(true)).toEqual(["d", "e", conversationId, "a", "c", "b"]);
    }
  });

  test("previews the draft, else the last live message, else nothing", async () => {
    const { db, clock, conversationId, send, remove, register } = await openTestConversation();
    const row = async () => (await db.conversationList.listConversations())[0];
    expect(await row()).toMatchObject({ previewKind: "empty", preview: null, timestamp: clock.now() });

    const first = await send("two\n\nlines");
    const photo = await send("", {
      assetIds: [(await register("image", "cat")).id, (await register("file")).id],
    });
    // The photo message has no text, so its media carries the preview: the kind and name of the
    // first asset, and the count of both.
    expect(await row()).toMatchObject({
      preview: null,
      previewMedia: { kind: "image", count: 2, name: "cat" },
    });

    await remove(photo);
    // A blank draft doesn't count, and with the photo message removed the preview falls back to
    // the first message.
    await db.drafts.upsertDraft({ conversationId, text: " \n " });
    expect(await row()).toMatchObject({
      previewKind: "message",
      preview: "two lines",
      timestamp: first.createdAt,
    });

    // The cut to 240 characters takes "a", three spaces and 236 emoji; the spaces then shrink to
    // one. Counting UTF-16 units instead would leave only 118 emoji.
    await db.drafts.upsertDraft({ conversationId, text: `a   ${"😀".repeat(300)}` });
    expect(await row()).toMatchObject({
      previewKind: "draft",
      preview: `a ${"😀".repeat(236)}`,
      timestamp: clock.now(),
    });
  });
});

test("the event log lists its newest entries oldest first, without those about deleted messages", async () => {
  const { db, ctx, conversationId, send, remove } = await openTestConversation();
  const [kept, deleted] = [await send("kept"), await send("deleted")];
  // The index serves as the time: the kept message gets the entries at 0, 1 and 2, the deleted one
  // the entry at 3.
  for (const [at, { id, text }] of [kept, kept, kept, deleted].entries()) {
    await recordConversationEvent(ctx, {
      conversationId,
      kind: "message_pinned",
      at,
      messageId: id,
      title: text,
    });
  }
  await remove(deleted);
  const list = (limit: number) => db.conversationEvents.listConversationEvents(conversationId, limit);
  // The entry at 3 is filtered out before the limit applies, so two entries still come back. The
  // text appears as `excerpt`, since `title` is reserved for renames.
  expect(await list(2)).toMatchObject([{ createdAt: 1 }, { createdAt: 2, excerpt: "kept", title: null }]);
  // A limit of 0 is raised to 1.
  expect(await list(0)).toHaveLength(1);
});
