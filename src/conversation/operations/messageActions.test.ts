import { beforeEach, expect, test, vi } from "vitest";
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

beforeEach(() => {
  fakeAnnounce.texts = [];
  Object.assign(fakeClipboard, { text: "", denied: false });
  Object.assign(fakeShare, { outcome: "shared", handed: [] });
});

async function setUp(more: Partial<MessageActionInputs> = {}) {
  const notebook = await openTestComposer();
  const { db, conversationId, composerDrafts } = notebook;
  const showCopied = vi.fn();
  const perform = createMessageActionHandler(() => ({
    conversationId,
    composerDrafts,
    deleteMessage: db.deleteMessage,
    menuRef: { current: { showCopied } },
    ...more,
  }));
  return { ...notebook, perform, showCopied, message: await notebook.view(notebook.send("A thought")) };
}

test("a copy is confirmed only when the browser made it", async () => {
  const { perform, message, showCopied } = await setUp();
  fakeClipboard.denied = true;
  perform(message, "copy");
  expect(await answerShownAlert()).toMatch(/^Couldn’t copy/);
  expect(showCopied).not.toHaveBeenCalled();

  fakeClipboard.denied = false;
  perform(message, "copy");
  expect(fakeClipboard.text).toBe("A thought");
  await vi.waitFor(() => expect(showCopied).toHaveBeenCalledOnce());
});

test("sharing starts inside the press, one system surface at a time, and tells a failure", async () => {
  const onCalendarOutcome = vi.fn();
  const { perform, message } = await setUp({ onCalendarOutcome });
  fakeShare.outcome = "failed";
  perform(message, "share");
  perform(message, "share");
  perform(message, "calendar");
  expect(fakeShare.handed).toEqual(["A thought"]);
  expect(await answerShownAlert()).toBe("Couldn’t open Share. Nothing was changed.");
  expect(onCalendarOutcome).not.toHaveBeenCalled();

  perform({ ...message, text: "   " }, "share");
  expect(fakeShare.handed).toHaveLength(1);
  expect(currentAlert.getSnapshot()).toBeNull();
});

test("deleting the edited message ends the edit only once the deletion has succeeded", async () => {
  const deleteMessage = vi.fn().mockRejectedValueOnce(new Error("disk")).mockResolvedValue(undefined);
  const { perform, message, session } = await setUp({ deleteMessage });
  perform(message, "edit");
  perform(message, "delete");
  expect(await answerShownAlert("Cancel")).toBe("Delete Message?");
  expect(deleteMessage).not.toHaveBeenCalled();

  perform(message, "delete");
  await answerShownAlert("Delete");
  expect(await answerShownAlert()).toBe("Couldn’t delete message");
  expect(session.getSnapshot()).toMatchObject({ mode: "edit", text: "A thought" });

  perform(message, "delete");
  await answerShownAlert("Delete");
  await vi.waitFor(() => expect(fakeAnnounce.texts).toEqual(["Message deleted"]));
  expect(session.getSnapshot().mode).toBe("compose");
});

test("a composer that is editing or sending refuses without a word", async () => {
  const { perform, message, session } = await setUp();
  perform(message, "edit");
  perform(message, "reply");
  perform(message, "continue");
  expect(session.getSnapshot().mode).toBe("edit");

  session.cancelEdit();
  perform(message, "reply");
  session.setText("on its way");
  void session.send(() => new Promise<never>(() => {}));
  perform(message, "edit");
  expect(session.getSnapshot()).toMatchObject({ mode: "reply", replyToMessageId: message.id });
});

test("the menu session lets the keyboard go for what leaves the composer, and forgets menus when inactive", () => {
  const release = vi.fn();
  const session = createMessageMenuSession(release);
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
