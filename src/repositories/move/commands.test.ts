import { expect, test } from "vitest";
import { findInconsistencies } from "@/testing/consistency";
import { openScene } from "@/testing/scenes";

test("the whole connected group moves to the end of the destination, with its unsent reply", async () => {
  const { db, driver, home, clock, events, send, merge, conversation, texts } = await openScene();
  const there = await conversation();
  const root = await send("root");
  const deleted = await send("deleted", { replyToMessageId: root });
  const next = await send("next", { continueFromMessageId: deleted });
  const sibling = await send("sibling");
  const combined = (await merge(next, sibling)).message.id;
  await send("stays");
  await db.deleteMessage({ messageId: deleted });
  await db.focusDrafts.upsertFocusDraft({ conversationId: home, originMessageId: root, text: "unsent" });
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
    groupSize: 5,
  });
  events.length = 0;
  const moved = await db.moveMessage({ messageId: sibling, destinationConversationId: there });

  const group = [root, deleted, next, sibling, combined];
  const route = { fromConversationId: home, toConversationId: there };
  expect(moved).toMatchObject({
    ...route,
    movedMessageIds: group,
    message: { id: sibling, createdAt: future + 4 },
  });
  expect(events).toEqual(
    group.map((messageId) => ({ type: "message.moved", conversationId: there, messageId, ...route })),
  );
  expect([await texts(), await texts(there)]).toEqual([["stays"], ["old", "root", "combined"]]);
  expect(await db.conversations.getConversation(there)).toMatchObject({ lastActivityAt: future + 5 });
  expect(await db.conversations.getConversation(home)).toMatchObject({ updatedAt: future + 5 });
  expect(await db.focusDrafts.getFocusDraft(there, root)).toMatchObject({ text: "unsent" });
  expect(await findInconsistencies(driver)).toEqual([]);
});

test("a group of 100 moves and one of 101 is refused", async () => {
  const { db, home, send, conversation } = await openScene();
  const there = await conversation();
  let messageId = await send("first");
  for (let size = 1; size < 100; size++) messageId = await send("more", { replyToMessageId: messageId });
  expect(
    (await db.moveMessage({ messageId, destinationConversationId: there })).movedMessageIds,
  ).toHaveLength(100);

  await send("too many", { conversationId: there, replyToMessageId: messageId });
  expect(await db.getMoveEligibility(messageId)).toMatchObject({ reason: "group_too_large", groupSize: 101 });
  await expect(db.moveMessage({ messageId, destinationConversationId: home })).rejects.toMatchObject({
    name: "MoveGroupTooLargeError",
    groupSize: 101,
    limit: 100,
  });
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

  for (const [reason, id] of Object.entries({
    same_conversation: home,
    not_found: "none",
    deleted: trashed,
    archived,
  })) {
    await expect(moveTo(id)).rejects.toMatchObject({ name: "MoveDestinationUnavailableError", reason });
  }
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
