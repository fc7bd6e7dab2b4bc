/*
 * Drives the selection flow with a real test composer and database, from toggling messages to the
 * preview, the combination, its undo and the deletion. Outcomes are read from the flow's state,
 * the timeline's rows, the session's waiting texts and the shared banner and alert stores. Slow or
 * failing commands are made by replacing members of a copied `db`. The last test covers the prompt
 * that offers a selection after repeated deletions.
 */
import { beforeEach, expect, test, vi } from "vitest";
import { closeBanners, currentBanners } from "@/design/banner/banners";
import { currentAlert } from "@/platform/alert";
import { fakeAnnounce } from "@/platform/fakes/announce";
import { answerShownAlert, openTestComposer } from "@/testing/messageOperations";
import { createSelectMorePrompt } from "../../screen/selection/selectMorePrompt";
import { createSelectionFlow } from "./selectionFlow";

// Vitest lifts these calls above the imports, so the flow is loaded with the fakes, and the tests
// can read the announced texts from `fakeAnnounce`.
vi.mock("@/platform/announce", () => import("@/platform/fakes/announce"));
vi.mock("@/platform/keyboard/keyboard", () => import("@/platform/fakes/keyboard"));

beforeEach(closeBanners);
const banner = () => currentBanners.getSnapshot().at(-1)?.banner;

async function setUp() {
  const notebook = await openTestComposer();
  const { conversationId, view, send } = notebook;
  const db = { ...notebook.db };
  const { session } = notebook;
  // Plays the screen's part after an undo: if words are waiting, the flow reads their messages and
  // the preview opens. It may name `flow` before that is declared, because it runs only later.
  async function reopen() {
    const waiting = session.waitingText("combination");
    const open = waiting && (await flow.resume(waiting));
    open?.();
  }
  const onCombined = vi.fn();
  const flow = createSelectionFlow(db, conversationId, session, onCombined, reopen);
  const now = flow.state.getSnapshot;

  /** Sends the texts, and selects them from the last to the first. */
  async function select(...texts: string[]) {
    const messages = [];
    for (const text of texts) messages.push(await view(send(text)));
    flow.beginSelection("select");
    // Toggled in reverse, so that the timeline's order in the results must come from the flow's
    // sorting and not from the order of selection.
    for (const message of messages.toReversed()) now().selection?.onToggle(message);
    return messages.map(({ id }) => id);
  }
  const shown = async () =>
    (await db.timeline.getLatestItems(conversationId, 9)).map(({ message }) => message.text);
  return { ...notebook, db, flow, now, select, shown, onCombined };
}

test("a combination goes on with what an earlier page was writing about the same messages", async () => {
  const { flow, now, select, session } = await setUp();
  const sourceIds = await select("first", "second");
  session.keepSideText({ kind: "combination", sourceIds, text: "Half a summary", marks: [] });
  await flow.openSheet();
  expect(now().sheet?.draft.text).toBe("Half a summary");
  flow.closeSheet();
  flow.dismissSheet();

  await select("third", "fourth");
  // The words still belong to the first pair. The number of messages matches but the ids don't, so
  // the preview starts from the prefilled text.
  session.keepSideText({ kind: "combination", sourceIds, text: "Half a summary", marks: [] });
  await flow.openSheet();
  expect(now().sheet?.draft.text).toBe("third\n\nfourth");
});

test("a preview whose messages are read late opens once, with what is selected and written by then", async () => {
  const { db, flow, now, select } = await setUp();
  const [first = "", , third = ""] = await select("first", "second", "third");
  const { getMessage } = db.messages;
  let answer = () => {};
  const read = new Promise<void>((resolve) => (answer = resolve));
  // Holds every read back until `answer` is called, so that the edit and the deletion happen while
  // both openings are waiting.
  db.messages = { ...db.messages, getMessage: (id) => read.then(() => getMessage(id)) };
  const opening = [flow.openSheet(), flow.openSheet()];
  await db.editMessage({ messageId: first, text: "first of all" });
  await db.deleteMessage({ messageId: third });
  answer();
  await Promise.all(opening);
  // The refresh drops the deleted message, and as the ids then differ from those that were read,
  // the flow reads again with two. Whichever call shows the sheet first changes the state, which
  // stops the other; key 1 shows that only one sheet was made.
  expect(now().sheet).toMatchObject({ key: 1, prefilled: { text: "first of all\n\nsecond" } });

  flow.closeSheet();
  flow.dismissSheet();
  await select("fourth", "fifth");
  await flow.openSheet(() => false);
  expect(now().sheet).toBeNull();
  const given = flow.openSheet();
  // Giving up the selection replaces the state that the opening remembered, so its late answer is
  // dropped.
  flow.cancelSelection();
  await given;
  expect(now().sheet).toBeNull();
});

test("a combination is in the timeline's order, resolves what was typed into it, and runs once", async () => {
  const { db, flow, now, select, shown } = await setUp();
  const [first = ""] = await select("first", "second");
  await flow.openSheet();
  const text = `${now().sheet?.prefilled.text} *new*`;
  // The first call marks the sheet as merging before it waits, and the second returns on seeing
  // that. `closeSheet` is refused for the same reason.
  const confirming = [flow.confirm({ text, marks: [] }), flow.confirm({ text, marks: [] })];
  flow.closeSheet();
  expect(now().sheet).toMatchObject({ status: { kind: "merging" }, closing: false });
  await Promise.all(confirming);
  expect(now()).toMatchObject({ selection: null, sheet: { closing: true, status: { kind: "merging" } } });
  expect([await shown(), banner()?.text]).toEqual([["first\n\nsecond new"], "Combined 2 messages"]);

  await banner()?.undo?.onPress();
  expect([await shown(), banner()?.text]).toEqual([["first", "second"], "Combination undone"]);
  expect((await db.messages.getMessage(first))?.mergedInto).toBeNull();
});

test.each([
  ["nothing", "first\n\nsecond", undefined, undefined],
  ["typed words", "A *summary*", undefined, "A *summary*"],
  ["an edit since", "first\n\nsecond", "A later summary", "A later summary"],
])("an undone combination with %s opens its preview with them", async (_, text, edited, reopened) => {
  const { db, flow, now, select, shown, session, onCombined } = await setUp();
  await select("first", "second");
  await flow.openSheet();
  await flow.confirm({ text, marks: [] });
  // Removes the old sheet, so that a draft found after the undo can only come from a preview that
  // was opened anew.
  flow.dismissSheet();
  if (edited) await db.editMessage({ messageId: onCombined.mock.lastCall?.[0].id, text: edited, marks: [] });
  await banner()?.undo?.onPress();
  // Words wait only if they differ from the prefilled text. The first case confirms exactly that
  // text, so nothing waits and no preview opens.
  expect([await shown(), session.waitingText("combination")?.text]).toEqual([["first", "second"], reopened]);
  await expect.poll(() => now().sheet?.draft.text).toBe(reopened);
  // `resume` starts its selection without `beginSelection`, which is where the announcement is
  // made.
  expect(fakeAnnounce.texts).not.toContain("Combine messages. One message selected.");
});

test("a refusal stays in the sheet, and an undo that fails late leaves a newer banner alone", async () => {
  const { db, flow, now, select, session } = await setUp();
  await select("a", "b");
  await flow.openSheet();
  await flow.confirm({ text: " ", marks: [] });
  expect(now().sheet?.status).toEqual({ kind: "error", message: "Write the combined message first." });
  await flow.confirm({ text: "ab", marks: [] });
  flow.dismissSheet();

  let failUndo = (_error: Error) => {};
  // The undo stays pending until the test rejects it, which leaves time for a second combination
  // to put up its own banner.
  vi.spyOn(db, "undoMerge").mockReturnValueOnce(new Promise((_, reject) => (failUndo = reject)));
  const undoing = banner()?.undo?.onPress();
  await select("c", "d", "e");
  await flow.openSheet();
  await flow.confirm({ text: "cde", marks: [] });
  failUndo(new Error("disk"));
  await undoing;
  expect(currentBanners.getSnapshot()).toMatchObject([{ banner: { text: "Combined 3 messages" } }]);
  // The combination still has its words.
  expect(session.waitingText("combination")).toBeUndefined();
});

test("a deletion fails as a whole when one message has gone, and the selection stays", async () => {
  const { db, flow, now, select, shown } = await setUp();
  const [messageId = ""] = await select("a", "b");
  // The flow isn't told of this, so the message is still selected. The deletion finds one row for
  // two ids and stops before it removes anything.
  await db.deleteMessage({ messageId });
  await flow.requestDelete();
  expect([await answerShownAlert(), await shown()]).toEqual(["Couldn’t delete messages", ["b"]]);
  expect(now().selection).not.toBeNull();

  await select("c", "d");
  await flow.requestDelete();
  expect([now().selection, await shown(), fakeAnnounce.texts.at(-1)]).toEqual([
    null,
    ["b"],
    "2 messages deleted",
  ]);
});

test("what has lost its own row, as by an undone combination, is let go of and not deleted", async () => {
  const { db, send, view, conversationId, flow, now, select, shown } = await setUp();
  const step = await send("step");
  const last = await send("last", { continueFromMessageId: step.id });
  const answered = await send("answered");
  const reply = await send("reply", { replyToMessageId: answered.id });
  const sourceMessageIds = [last.id, answered.id];
  // `step` and `reply` get rows of their own only while `last` and `answered` are inside the
  // combination. Undoing it takes those rows away again.
  const { mergeId } = await db.mergeMessages({ conversationId, sourceMessageIds, text: "both" });
  const [moved = "", stays] = await select("moved", "stays");
  for (const message of [step, reply]) now().selection?.onToggle(await view(message));
  expect(await shown()).toEqual(["step", "reply", "both", "moved", "stays"]);

  const { id: destinationConversationId } = await db.conversations.createConversation();
  await db.moveMessages({ messageIds: [moved], destinationConversationId });
  await db.undoMerge({ mergeId });
  // Four messages are selected, but only "stays" still has a row, so nothing is deleted. The
  // refresh that follows the failure lets go of the other three; it isn't awaited, hence the poll.
  await flow.requestDelete();
  await answerShownAlert();
  await expect.poll(flow.selectedIds).toEqual([stays]);
  expect(await shown()).toEqual(["last", "answered", "stays"]);
});

test("more messages than one command takes are deleted too; a failure in between leaves the rest selected", async () => {
  const { db, flow, now, select, shown } = await setUp();
  // One more than a single command takes. The first command removes 500, the second fails, and
  // "note 500" is left.
  const texts = Array.from({ length: 501 }, (_, index) => `note ${index}`);
  await select(...texts);
  // Taken before the spy is set, so that the first command really deletes.
  const { deleteMessages } = db;
  vi.spyOn(db, "deleteMessages")
    .mockImplementationOnce(deleteMessages)
    .mockRejectedValueOnce(new Error("disk"));
  await flow.requestDelete();
  await expect.poll(currentAlert.getSnapshot).not.toBeNull();
  expect(currentAlert.getSnapshot()?.message).toBe("Only some were deleted. Try again with the rest.");
  await answerShownAlert();
  await expect.poll(() => now().selection?.selected.getSnapshot().size).toBe(1);
  expect(await shown()).toEqual(["note 500"]);

  // Both one-time replacements are used up, so this attempt reaches the real command.
  await flow.requestDelete();
  expect([now().selection, await shown()]).toEqual([null, []]);
});

// Two deletions 9 seconds apart bring an offer, 11 seconds apart they don't. In the last case an
// offer uses up the deletions before it: the third counts as a first one again, and the fourth
// brings the next offer.
test.each([
  [
    [0, 9000],
    [false, true],
  ],
  [
    [0, 11_000, 12_000],
    [false, false, true],
  ],
  [
    [0, 1, 2, 3],
    [false, true, false, true],
  ],
])("deletions at %j ms offer a selection: %j", (times, offers) => {
  let now = 0;
  const noteDeletion = createSelectMorePrompt(
    () => {},
    () => now,
  );
  const offered = times.map((time) => {
    // Clears the banner of the step before, so that one found afterwards belongs to this deletion.
    closeBanners();
    now = time;
    noteDeletion();
    return banner() !== undefined;
  });
  expect(offered).toEqual(offers);
});
