/*
 * Checks the selection advice and the bulk commands against a scene with a database and recorded
 * events. The first and third tests compare what is advised for a selection, and the third also
 * runs the trash command, which accepts an already trashed conversation that the advice refuses.
 * The second follows a deletion through edits, merges and events. The last one shows that refusals
 * carry their reason and emit nothing.
 */
import { expect, test } from "vitest";
import { findInconsistencies } from "@/testing/consistency";
import { openScene } from "@/testing/scenes";

/**
 * The ids match no row, yet "too_many" is expected for them rather than a complaint about an
 * unknown id, which proves that the size is checked first.
 */
const manyIds = (count: number) => Array.from({ length: count }, (_, index) => `none-${index}`);

test("a selection of messages says what can be done with it", async () => {
  const { db, home, send, merge, conversation } = await openScene();
  // Sent one after another, so their time order is a, b, merged, gone; the expected lists below
  // depend on it.
  const [a, b, merged, gone] = [await send("a"), await send("b"), await send("c"), await send("d")];
  // Both deleted and in another conversation, so it reveals which of the two a check looks at
  // first.
  const foreignGone = await send("f", { conversationId: await conversation() });
  await merge(merged, await send("e"));
  for (const messageId of [gone, foreignGone]) await db.deleteMessage({ messageId });
  const no = (reason: string, messageId: string | null = null) => ({ available: false, reason, messageId });
  const yes = (input: object) => ({ available: true, input: { conversationId: home, ...input } });

  // Each case holds the selected ids, then the expected delete action, then the expected merge
  // action.
  const cases: [string[], object, object][] = [
    [[b, a], yes({ messageIds: [a, b] }), yes({ sourceMessageIds: [a, b] })],
    [[], no("empty"), no("empty")],
    [[a], yes({ messageIds: [a] }), no("too_few")],
    [[a, a], yes({ messageIds: [a] }), no("duplicate", a)],
    [[a, gone], no("invalid_selection", gone), no("deleted", gone)],
    [[a, foreignGone], no("invalid_selection", foreignGone), no("deleted", foreignGone)],
    [manyIds(501), no("too_many"), no("too_many")],
  ];
  for (const [ids, deletion, merging] of cases) {
    expect((await db.selection.getMessageSelection(home, ids)).actions).toEqual({
      delete: deletion,
      merge: merging,
    });
  }
  // Here messageIds is in time order while entries keeps the order of selection. The foreign
  // message is "other_conversation" in its entry, although the merge action above calls it
  // "deleted".
  expect(await db.selection.getMessageSelection(home, [merged, "none", foreignGone, gone, a])).toMatchObject({
    messageIds: [a, merged],
    entries: [
      { invalidReason: null, mergeSelectable: false },
      { invalidReason: "not_found", mergeSelectable: false },
      { invalidReason: "other_conversation" },
      { invalidReason: "deleted" },
      { invalidReason: null, mergeSelectable: true },
    ],
  });
});

test("deleting many messages ends their edits and deactivates their merges, in time order", async () => {
  const { db, driver, home, events, send, merge, texts } = await openScene();
  const gone = await send("gone");
  const { mergeId, message } = await merge(await send("a"), await send("b"));
  const last = await send("last");
  await db.deleteMessage({ messageId: gone });
  await db.editSessions.upsertEditSession({ conversationId: home, messageId: last, text: "x" });
  // Archiving must not stand in the way of deleting messages.
  await db.conversations.archiveConversation(home);
  // Drops the events of the setup, so that the comparison below sees only those of the command.
  events.length = 0;

  // The newest message comes first and is repeated at the end, so the result shows both the
  // removal of repeats and the sorting by time.
  expect(
    await db.deleteMessages({ conversationId: home, messageIds: [last, gone, message.id, last] }),
  ).toEqual({
    conversationId: home,
    deletedMessageIds: [message.id, last],
    alreadyDeletedMessageIds: [gone],
    deactivatedMerges: [{ mergeId, destinationMessageId: message.id }],
  });
  // Three events for four ids: the message that was already gone and the repeat cause none, and
  // the merge follows its destination directly.
  expect(events.map((event) => event.type)).toEqual([
    "message.deleted",
    "merge.deactivated",
    "message.deleted",
  ]);
  // With the destination deleted, the two sources are what remains to be read.
  expect(await texts()).toEqual(["a", "b"]);
  expect(await driver.getAllAsync("SELECT * FROM edit_sessions")).toEqual([]);
  expect(await findInconsistencies(driver)).toEqual([]);
});

test("a selection of conversations goes to the trash, but for those that are there already", async () => {
  const { db, home, events, conversation, trash } = await openScene();
  const trashed = await conversation();
  await trash(trashed);
  await db.conversations.archiveConversation(home);
  const actionFor = async (ids: string[]) =>
    (await db.selection.getConversationSelection(ids)).actions.delete;

  // Two of the ids are invalid, and the action names the trashed one because it was selected
  // before the unknown one.
  expect(await db.selection.getConversationSelection([home, trashed, "none", home])).toMatchObject({
    conversationIds: [home],
    entries: [
      { invalidReason: null, archived: true },
      { invalidReason: "deleted" },
      { invalidReason: "not_found" },
    ],
    actions: { delete: { available: false, reason: "invalid_selection", conversationId: trashed } },
  });
  expect(await actionFor([home])).toEqual({ available: true, input: { conversationIds: [home] } });
  expect(await actionFor([])).toMatchObject({ reason: "empty" });
  expect(await actionFor(manyIds(201))).toMatchObject({ reason: "too_many" });

  events.length = 0;
  // Repeating home must give one id in the result and, as checked next, one event.
  expect(await trash(trashed, home, home)).toEqual({
    deletedConversationIds: [home],
    alreadyDeletedConversationIds: [trashed],
  });
  expect(events).toEqual([{ type: "conversation.deleted", conversationId: home }]);
});

test("a refused bulk command changes nothing", async () => {
  const { db, home, events, send, trash } = await openScene();
  const a = await send("a");
  // Takes home unless a case names another conversation.
  const remove = (messageIds: string[], conversationId = home) =>
    db.deleteMessages({ conversationId, messageIds });
  events.length = 0;
  // Each case holds a command, the reason expected and, where one entry is to blame, its id. In
  // the cases with a valid entry beside an unknown one, the valid entry must not be processed
  // either.
  const cases: [() => Promise<unknown>, string, string?][] = [
    [() => remove([]), "empty"],
    [() => remove(manyIds(501)), "too_many"],
    [() => remove([a], "none"), "conversation_unavailable"],
    [() => remove([a, "none"]), "invalid_selection", "none"],
    [() => trash(), "empty"],
    [() => trash(...manyIds(201)), "too_many"],
    [() => trash(home, "none"), "invalid_selection", "none"],
    [() => db.restoreConversations({ conversationIds: [home, "none"] }), "invalid_selection", "none"],
    [() => db.purgeConversations({ conversationIds: [] }), "empty"],
  ];
  // A case without an id expects null, so a refusal that blames an entry needlessly would fail.
  for (const [command, reason, id = null] of cases) {
    await expect(command()).rejects.toMatchObject({ name: "SelectionInvalidError", reason, id });
  }
  // Looked at once after all the cases, so an event from any one of them fails the test.
  expect(events).toEqual([]);
});
