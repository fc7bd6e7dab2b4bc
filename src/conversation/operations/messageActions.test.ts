/*
 * Drives the message action handler against a test composer, with announcements, clipboard and
 * share sheet replaced by fakes that record what reached them. Each test presses actions the way a
 * menu would, then reads the outcome from the alert, the banners, the announcements or the
 * composer session. Because the handler returns before its work is done, late effects are polled
 * for, while those that must happen within the press are checked straight after it. The last test
 * covers the menu session by itself.
 */
import { beforeEach, expect, test, vi } from "vitest";
import { closeBanners, currentBanners } from "@/design/banner/banners";
import { currentAlert } from "@/platform/alert";
import { fakeAnnounce } from "@/platform/fakes/announce";
import { fakeClipboard } from "@/platform/fakes/clipboard";
import { fakeShare } from "@/platform/fakes/share";
import { answerShownAlert, openTestComposer } from "@/testing/messageOperations";
import { createMessageMenuSession } from "./menuSession";
import { createMessageActionHandler, type MessageActionInputs } from "./messageActions";

vi.mock("@/platform/announce", () => import("@/platform/fakes/announce"));
vi.mock("@/platform/input/clipboard", () => import("@/platform/fakes/clipboard"));
vi.mock("@/platform/share", () => import("@/platform/fakes/share"));

// The fakes and the banners are module state shared by the tests, so whatever one leaves behind
// would count in the next.
beforeEach(() => {
  fakeAnnounce.texts = [];
  closeBanners();
  Object.assign(fakeClipboard, { text: "", denied: false });
  Object.assign(fakeShare, { outcome: "shared", handed: [] });
});

const banners = () => currentBanners.getSnapshot().map(({ banner }) => banner.text);

/**
 * Deletion is confirmed at once here, so a "delete" goes straight to the database call. Overrides
 * are spread last and win over these defaults.
 */
async function setUp(more: Partial<MessageActionInputs> = {}) {
  const notebook = await openTestComposer();
  const { db, conversationId, composerDrafts } = notebook;
  const perform = createMessageActionHandler(() => ({
    conversationId,
    composerDrafts,
    canModify: true,
    deleteMessage: db.deleteMessage,
    undoMerge: db.undoMerge,
    undoMessageRelation: db.undoMessageRelation,
    onReturnedToComposer() {},
    onWriteRequested() {},
    onMoveRequested() {},
    onMergeRequested() {},
    onMarkRequested() {},
    onSelectTextRequested() {},
    onDeleteAsk: (confirm) => confirm(),
    ...more,
  }));
  return { ...notebook, perform, message: await notebook.view(notebook.send("A thought")) };
}

test("a copy is confirmed only when the browser made it", async () => {
  const { perform, message } = await setUp();
  fakeClipboard.denied = true;
  perform(message, "copy");
  expect(await answerShownAlert()).toMatch(/^Couldn’t copy/);
  expect(banners()).toEqual([]);

  fakeClipboard.denied = false;
  perform(message, "copy");
  // Read without waiting: the text has to be in the clipboard before perform returns. The banner
  // follows later, hence the poll.
  expect(fakeClipboard.text).toBe("A thought");
  await expect.poll(banners).toEqual(["Copied"]);
});

test("sharing starts inside the press, one system surface at a time, and reports a failure", async () => {
  const { perform, message } = await setUp();
  fakeShare.outcome = "failed";
  perform(message, "share");
  // The first share is still open, so this press and the calendar one are dropped rather than
  // queued, and only one text is handed over.
  perform(message, "share");
  perform(message, "calendar");
  expect(fakeShare.handed).toEqual(["A thought"]);
  expect(await answerShownAlert()).toBe("Couldn’t open Share. Nothing was changed.");
  expect(banners()).toEqual([]);

  // Blank text opens no sheet and raises no alert, so the count stays at the 1 from before.
  perform({ ...message, text: "   " }, "share");
  expect(fakeShare.handed).toHaveLength(1);
  expect(currentAlert.getSnapshot()).toBeNull();
});

test("an edit ends only once the deletion of its own message has succeeded", async () => {
  // Only the first deletion rejects; the later ones resolve, which lets a single test cover both
  // outcomes.
  const deleteMessage = vi.fn().mockRejectedValueOnce(new Error("disk")).mockResolvedValue(undefined);
  const { perform, message, session } = await setUp({ deleteMessage });
  perform(message, "edit");
  perform(message, "delete");
  expect(await answerShownAlert()).toBe("Couldn’t delete message");
  expect(session.getSnapshot()).toMatchObject({ mode: "edit", text: "A thought" });

  // Deleting some other message succeeds, yet must leave the open edit alone, since the ids
  // differ.
  perform({ ...message, id: "another" }, "delete");
  await expect.poll(() => fakeAnnounce.texts).toHaveLength(1);
  expect(session.getSnapshot().mode).toBe("edit");

  perform(message, "delete");
  await expect.poll(() => fakeAnnounce.texts).toEqual(["Message deleted", "Message deleted"]);
  expect(session.getSnapshot().mode).toBe("compose");
});

test("a composer that is sending refuses an edit without a word", async () => {
  const { perform, message, session } = await setUp();
  session.beginReply(message.id);
  session.setText("on its way");
  // A send that never settles keeps the session busy for the rest of the test.
  void session.send(() => new Promise<never>(() => {}));
  perform(message, "edit");
  expect(session.getSnapshot()).toMatchObject({ mode: "reply", replyToMessageId: message.id });
});

test("the menu session lets the keyboard go for what leaves the composer, and forgets menus when inactive", () => {
  const release = vi.fn();
  const session = createMessageMenuSession(release, { viewportHeight: () => 0, dockHeight: () => 0 });
  // A close without an open must not count. If it took the number of open menus to -1, two opens
  // and one close would end at 0, and the menu would read as closed.
  session.onMenuClose();
  session.onMenuOpen();
  session.onMenuOpen();
  session.onMenuClose();
  session.onMenuAction("reply");
  expect([session.isMenuOpen(), release.mock.calls.length]).toEqual([true, 0]);
  session.onMenuAction("undoCombine");
  session.release("touch");
  expect([session.isMenuOpen(), release.mock.calls.length]).toEqual([true, 2]);
  session.release("inactive");
  expect(session.isMenuOpen()).toBe(false);
});
