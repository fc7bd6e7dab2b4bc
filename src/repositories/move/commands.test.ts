/*
 * Checks moving connected messages between conversations, undoing it, and the refusals. Messages
 * linked by reply, continuation or merge form a group that travels whole, whichever member is
 * named. A move answers an origin, which undoMove takes to bring the group back. The tests build a
 * scene, move, and compare texts, events and rows on both sides; some finish by searching the
 * database for inconsistencies.
 */
import { expect, test } from "vitest";
import { findInconsistencies } from "@/testing/consistency";
import { openScene } from "@/testing/scenes";

test("the whole connected group moves to the end of the destination, with its unsent reply", async () => {
  const { db, driver, home, clock, events, send, merge, conversation, texts } = await openScene();
  const there = await conversation();
  const root = await send("root");
  const deleted = await send("deleted", { replyToMessageId: root });
  // Hangs on "deleted", so once that is removed below, the connection from "root" to the rest runs
  // through a deleted message.
  const next = await send("next", { continueFromMessageId: deleted });
  const sibling = await send("sibling");
  const combined = (await merge(next, sibling)).message.id;
  await send("stays");
  await db.deleteMessage({ messageId: deleted });
  await db.focusDrafts.upsertFocusDraft({ conversationId: home, originMessageId: root, text: "unsent" });
  // A minute ahead is still within the credible lead, so the moved messages must line up after
  // "old" and not at the present time.
  const future = clock.now() + 60_000;
  await db.messages.createMessage({
    conversationId: there,
    authorId: db.localUserId,
    text: "old",
    createdAt: future,
  });

  expect(await db.getMoveEligibility(sibling)).toEqual({
    eligible: true,
    messageId: sibling,
    conversationId: home,
    groupSize: 4,
  });
  events.length = 0;
  const moved = await db.moveMessage({ messageId: sibling, destinationConversationId: there });

  // Five messages move but four count, as the deleted one goes along uncounted. They are stamped
  // in this order from future + 1 to future + 5, which puts "sibling", the fourth, at future + 4.
  const group = [root, deleted, next, sibling, combined];
  const route = { fromConversationId: home, toConversationId: there };
  expect(moved).toMatchObject({
    origin: route,
    movedMessageIds: group,
    liveCount: 4,
    message: { id: sibling, createdAt: future + 4 },
  });
  expect(events).toEqual(
    group.map((messageId) => ({ type: "message.moved", conversationId: there, messageId, ...route })),
  );
  // "next" and "sibling" have moved too, but the list shows "combined" in their place.
  expect([await texts(), await texts(there)]).toEqual([["stays"], ["old", "root", "combined"]]);
  expect(await db.conversations.getConversation(there)).toMatchObject({ lastActivityAt: future + 5 });
  expect(await db.conversations.getConversation(home)).toMatchObject({ updatedAt: future + 5 });
  expect(await db.focusDrafts.getFocusDraft(there, root)).toMatchObject({ text: "unsent" });
  expect(await findInconsistencies(driver)).toEqual([]);
});

test("an undone move leaves everything as it was, but for what was written meanwhile", async () => {
  const { db, driver, home, clock, events, send, merge, conversation } = await openScene();
  const there = await conversation();
  await send("native", { conversationId: there });
  const root = await send("root");
  const reply = await send("reply", { replyToMessageId: root });
  const next = await send("next", { continueFromMessageId: reply });
  const combined = (await merge(next, await send("other"))).message.id;
  await db.deleteMessage({ messageId: await send("deleted", { replyToMessageId: root }) });
  await db.editMessage({ messageId: root, text: "root!" });
  await db.focusDrafts.upsertFocusDraft({ conversationId: home, originMessageId: root, text: "unsent" });
  await send("last");
  const rows = async () => {
    const { tables } = await db.portable.exportSnapshot();
    // Moving and undoing both touch the conversations' updated_at_ms, so it is levelled out before
    // the rows are compared.
    return { ...tables, conversations: tables.conversations.map((row) => ({ ...row, updated_at_ms: 0 })) };
  };
  const before = await rows();
  clock.advance();

  const move = () => db.moveMessage({ messageId: combined, destinationConversationId: there });
  const { origin, movedMessageIds } = await move();
  events.length = 0;
  await db.undoMove(origin);
  expect(await rows()).toEqual(before);
  expect(events).toEqual(
    movedMessageIds.map((messageId) => ({
      type: "message.moved",
      conversationId: home,
      messageId,
      fromConversationId: there,
      toConversationId: home,
    })),
  );

  // The second move starts from the restored state, this time with changes made before its undo.
  const again = await move();
  clock.advance();
  // Joins the group after the move, so the origin can't know of it. The undo must still bring it
  // home, or its link would cross two conversations.
  const late = await send("late", { conversationId: there, replyToMessageId: root });
  await db.editMessage({ messageId: root, text: "root?" });
  const native = await db.messages.getMessage(await send("late native", { conversationId: there }));
  await db.undoMove(again.origin);
  const [first, ...others] = await db.messages.getLatestMessages(home, 20);
  // The time of the edit is a second behind the clock, which shows that the undo kept it and
  // didn't stamp its own.
  expect(first).toMatchObject({ id: root, text: "root?", updatedAt: clock.now() - 1000 });
  expect(others.at(-1)).toMatchObject({ id: late, relation: { targetMessageId: root } });
  // With the group gone, the last activity falls back to the newest message that stays.
  expect(await db.conversations.getConversation(there)).toMatchObject({ lastActivityAt: native?.createdAt });
  expect(await findInconsistencies(driver)).toEqual([]);

  await db.conversations.archiveConversation(home);
  await expect(db.undoMove(again.origin)).rejects.toMatchObject({ name: "MessageNotFoundError" });
});

test("a group of 100 moves with its deleted messages, and one of 101 is refused", async () => {
  const { db, home, send, conversation } = await openScene();
  const there = await conversation();
  const root = await send("root");
  let messageId = await send("deleted", { replyToMessageId: root });
  const deleted = messageId;
  // Adds 99 messages, the first of them replying to the one deleted afterwards. With "root" that
  // makes 100 live messages and 101 in all. The deletion has to follow the loop, since a deleted
  // message can't be replied to.
  for (let size = 1; size < 100; size++) messageId = await send("more", { replyToMessageId: messageId });
  await db.deleteMessage({ messageId: deleted });
  expect(await db.getMoveEligibility(messageId)).toMatchObject({ groupSize: 100 });
  const moved = await db.moveMessage({ messageId, destinationConversationId: there });
  expect([moved.liveCount, moved.movedMessageIds.length]).toEqual([100, 101]);

  // One more live reply makes 101, and the same group that has just moved is now refused.
  await send("too many", { conversationId: there, replyToMessageId: messageId });
  expect(await db.getMoveEligibility(messageId)).toMatchObject({ reason: "group_too_large", groupSize: 101 });
  await expect(db.moveMessage({ messageId, destinationConversationId: home })).rejects.toMatchObject({
    name: "MoveGroupTooLargeError",
    groupSize: 101,
    limit: 100,
  });
});

test("several messages move whole or not at all, up to the first that is refused, and go back together", async () => {
  const { db, driver, home, send, conversation, texts } = await openScene();
  const there = await conversation();
  const messageIds = [await send("a"), await send("b"), await send("edited"), await send("c")];
  await send("reply to a", { replyToMessageId: messageIds[0] });
  const before = await texts();
  await db.editSessions.upsertEditSession({ conversationId: home, messageId: messageIds[2] ?? "", text: "" });
  const move = (messageIds: string[]) => db.moveMessages({ messageIds, destinationConversationId: there });

  // Fails the update of "b", by which time "a" and its reply have been handled. Both lists must
  // then be unchanged, so the messages share one transaction.
  await driver.execAsync(`CREATE TEMP TRIGGER failure BEFORE UPDATE ON messages WHEN old.text = 'b'
    BEGIN SELECT RAISE(ABORT, 'disk'); END`);
  await expect(move(messageIds)).rejects.toThrow("disk");
  expect([await texts(), await texts(there)]).toEqual([before, []]);

  await driver.execAsync("DROP TRIGGER failure");
  // "a" brings its reply and "b" comes alone, which makes three. The open edit stops the run
  // there, so "c" stays although nothing is wrong with it.
  const { origin, liveCount } = await move(messageIds);
  expect([liveCount, await texts(there)]).toEqual([3, ["a", "reply to a", "b"]]);
  // Here the refused message comes first. Nothing has moved before it, so the call throws instead
  // of answering a partial result.
  await expect(move(messageIds.slice(2))).rejects.toMatchObject({ name: "MoveEditInProgressError" });
  await db.undoMove(origin);
  expect([await texts(), await texts(there)]).toEqual([before, []]);
});

test("a move is refused for its destination, an open edit or its source", async () => {
  const { db, home, send, conversation, trash } = await openScene();
  const [there, archived, trashed] = [await conversation(), await conversation(), await conversation()];
  await db.conversations.archiveConversation(archived);
  await trash(trashed);
  const messageId = await send("a");
  const reply = await send("b", { replyToMessageId: messageId });
  const moveTo = (destinationConversationId: string) =>
    db.moveMessage({ messageId, destinationConversationId });

  // Each key is the expected reason, each value the destination that causes it.
  for (const [reason, id] of Object.entries({
    same_conversation: home,
    not_found: "none",
    deleted: trashed,
    archived,
  })) {
    await expect(moveTo(id)).rejects.toMatchObject({ name: "MoveDestinationUnavailableError", reason });
  }
  // The changes add up: the edit is still open when the conversation is archived, and it is
  // archived when it goes to the trash. Each later reason therefore has to win over the earlier
  // ones. The edit is on the reply, not on the message named, so the whole group must be searched.
  const steps: [() => Promise<unknown>, string, object][] = [
    [
      () => db.editSessions.upsertEditSession({ conversationId: home, messageId: reply, text: "b?" }),
      "edit_in_progress",
      { name: "MoveEditInProgressError", messageId: reply },
    ],
    [
      () => db.conversations.archiveConversation(home),
      "source_archived",
      { name: "MoveSourceUnavailableError" },
    ],
    [() => trash(home), "not_found", { name: "MessageNotFoundError" }],
  ];
  for (const [change, reason, error] of steps) {
    await change();
    expect(await db.getMoveEligibility(messageId)).toEqual({
      eligible: false,
      messageId,
      reason,
      groupSize: 1,
    });
    await expect(moveTo(there)).rejects.toMatchObject(error);
  }
});
