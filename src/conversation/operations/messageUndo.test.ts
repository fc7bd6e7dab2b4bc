/*
 * Runs the undo handler against a test composer and its database, and checks what each undo leaves
 * behind in the message, the composer session and the attachment tray. The database calls are
 * wrapped in spies that still do the real work, so a test can count them, make one fail or slip
 * something in while one runs. The handler returns at once; most tests therefore wait for the
 * announcement that closes an undo before they look at the result.
 */
import { beforeEach, expect, test, vi } from "vitest";
import { attachmentTray } from "@/media/tray/attachmentTray";
import { type Alert, cancelAlert, currentAlert } from "@/platform/alert";
import { fakeAnnounce } from "@/platform/fakes/announce";
import { marksOf } from "@/testing/marks";
import { answerShownAlert, openTestComposer } from "@/testing/messageOperations";
import { createMessageUndoHandler, type MessageUndoInputs } from "./messageUndo";

vi.mock("@/platform/announce", () => import("@/platform/fakes/announce"));

beforeEach(() => {
  fakeAnnounce.texts = [];
});

/**
 * Compares the whole list, so a second announcement would fail the test as well.
 */
const announced = (text: string) => expect.poll(() => fakeAnnounce.texts).toEqual([text]);

async function setUp() {
  const notebook = await openTestComposer();
  const { db, conversationId, composerDrafts } = notebook;
  // The handler gets this same object at each read, so a test can switch canModify or reprogram a
  // spy midway. With satisfies the spies keep their mock methods, which an annotation of the plain
  // type would hide.
  const inputs = {
    conversationId,
    composerDrafts,
    canModify: true as boolean,
    undoMerge: vi.fn(db.undoMerge),
    undoMessageRelation: vi.fn(db.undoMessageRelation),
    deleteMessage: vi.fn(db.deleteMessage),
    onReturnedToComposer: vi.fn(),
  } satisfies MessageUndoInputs;
  // The tray is a module-level store that outlives a single test, so leftovers are cleared first.
  for (const { id } of attachmentTray.get(conversationId)) attachmentTray.remove(conversationId, id);
  return {
    ...notebook,
    inputs,
    undo: createMessageUndoHandler(() => inputs),
    origin: await notebook.send("origin"),
  };
}

test.for([
  ["undoReply", "reply"],
  ["undoContinuation", "carryOn"],
] as const)("%s outside a focus leaves a plain message, once", async ([action, link]) => {
  const { undo, view, origin, inputs, ...notebook } = await setUp();
  const message = await view(notebook[link](origin));
  undo(message, action);
  // Comes while the first undo is still waiting for the database, and is dropped.
  undo(message, action);
  await announced("Message detached");
  expect(inputs.undoMessageRelation).toHaveBeenCalledOnce();
  expect(await view(message)).toMatchObject({ isDeleted: false, relation: null, continuation: null });
});

test("in a reply focus the reply goes back into the composer, with its marks and attachments", async () => {
  const { undo, view, send, register, origin, session, inputs, conversationId } = await setUp();
  const asset = await register("image");
  const more = { replyToMessageId: origin.id, marks: marksOf("bold 0-3"), assetIds: [asset.id] };
  const reply = await view(send("yes indeed", more));
  session.enterFocus(origin.id);
  session.setText("so");
  undo(reply, "undoReply");
  await announced("Reply back in the Composer");
  // The draft "so" and the line break take 3 units, which moves the mark from 0-3 to 3-6.
  expect(session.getSnapshot()).toMatchObject({ text: "so\nyes indeed", marks: marksOf("bold 3-6") });
  expect(attachmentTray.get(conversationId).map(({ id }) => id)).toEqual([asset.id]);
  expect(inputs.onReturnedToComposer).toHaveBeenCalledOnce();
  expect(await view(reply)).toMatchObject({ isDeleted: true });
});

test("a reply stays when the tray has no room for its attachments", async () => {
  const { undo, view, send, register, origin, session, inputs, conversationId } = await setUp();
  const reply = await view(
    send("", { replyToMessageId: origin.id, assetIds: [(await register("image")).id] }),
  );
  // Ten files fill the tray, leaving no place for the reply's single image.
  for (let count = 0; count < 10; count++) attachmentTray.add(conversationId, [await register("file")]);
  session.enterFocus(origin.id);
  undo(reply, "undoReply");
  // Can be read without waiting, since the room is checked before the undo awaits anything.
  expect(currentAlert.getSnapshot()?.title).toBe("This message already has 10 attachments");
  cancelAlert(currentAlert.getSnapshot() as Alert);
  expect(inputs.deleteMessage).not.toHaveBeenCalled();
});

test("a reply whose focus closes while it is deleted still finds the composer", async () => {
  const { undo, view, reply, origin, session } = await setUp();
  const message = await view(reply(origin, "my answer"));
  session.enterFocus(origin.id);
  undo(message, "undoReply");
  // Undo has returned but the deletion is still pending, so by the time the reply comes back there
  // is no focus to restore it into. It is then added below the text written meanwhile.
  session.exitFocus();
  session.setText("new");
  await announced("Reply back in the Composer");
  expect(session.getSnapshot().text).toBe("new\nmy answer");
});

test("a failed deletion gives nothing back, and frees the next try", async () => {
  const { undo, view, reply, origin, session, inputs } = await setUp();
  const message = await view(reply(origin));
  session.enterFocus(origin.id);
  inputs.deleteMessage.mockRejectedValueOnce(new Error("disk"));
  undo(message, "undoReply");
  expect(await answerShownAlert()).toBe("Couldn’t detach the message");
  expect(session.getSnapshot().text).toBe("");
  // Works only if the failure has cleared the mark of an undo in flight.
  undo(message, "undoReply");
  await announced("Reply back in the Composer");
});

test("nothing is undone of another's or a deleted message, in a closed conversation, or during a send", async () => {
  const { undo, view, reply, origin, session, inputs } = await setUp();
  const message = await view(reply(origin));
  // Each refusal is tried by itself: the message is otherwise fit to be undone, and canModify is
  // set back before the send begins.
  undo({ ...message, isOwn: false }, "undoReply");
  undo({ ...message, isDeleted: true }, "undoReply");
  inputs.canModify = false;
  undo(message, "undoReply");
  inputs.canModify = true;
  session.setText("on its way");
  void session.send(() => new Promise<never>(() => {}));
  undo(message, "undoReply");
  // No wait is needed: outside a focus, an undo that wasn't refused would have called this before
  // returning.
  expect(inputs.undoMessageRelation).not.toHaveBeenCalled();
});

test("a combination is undone only when confirmed, and its edit ends after a save under way", async () => {
  const { db, undo, view, send, origin, session, inputs, conversationId } = await setUp();
  const sourceMessageIds = [origin.id, (await send("second")).id];
  const merge = await db.mergeMessages({ conversationId, sourceMessageIds, text: "both" });
  const combined = await view(merge.message);
  undo(combined, "undoCombine");
  // Cancelling the question must leave the combination untouched.
  expect(await answerShownAlert("Cancel")).toBe("Undo this combination?");
  expect(inputs.undoMerge).not.toHaveBeenCalled();

  session.beginEdit(combined);
  // A write of the edit that came after the undo would find its message gone, and end the edit by itself.
  await session.flush();
  let failSave = (_error: Error) => {};
  let saved: Promise<unknown> | undefined;
  // The save starts inside the undo. Had it begun earlier, the handler would have refused to run
  // during a send; this way it is under way just when the edit should end.
  inputs.undoMerge.mockImplementationOnce((input) => {
    saved = session.saveEdit(() => new Promise((_, reject) => (failSave = reject))).catch(() => {});
    return db.undoMerge(input);
  });
  undo(combined, "undoCombine");
  await answerShownAlert("Restore originals");
  await announced("Combination undone");
  // The undo is complete, but the edit has to outlast the save that is still pending.
  expect(session.getSnapshot().mode).toBe("edit");
  // Once the save has settled, even by failing, the edit of the vanished message is cancelled.
  failSave(new Error("gone"));
  await saved;
  expect(session.getSnapshot().mode).toBe("compose");
});
