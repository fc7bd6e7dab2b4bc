/*
 * Types into a session, lets time pass, and compares what the session shows with what the database
 * holds and which writes were made. Each test starts on a fresh notebook, and every page opened on
 * it reads what earlier pages left there, which is how a restart is played. A page's `line` makes
 * repository calls slow or failing, so a test can act while a read or write is still open. Many
 * waits are measured against the 350 ms debounce.
 */
import { beforeEach, expect, test, vi } from "vitest";
import { type DraftNotebook, type DraftPage, openDraftNotebook } from "@/testing/draftPage";
import { marksOf } from "@/testing/marks";

let notebook: DraftNotebook;
beforeEach(async () => {
  notebook = await openDraftNotebook();
});

/**
 * Writes the row past any session, so it has to run before the page that should find it is opened.
 * The bold mark covers 0 to 2, so `text` needs at least two characters.
 */
const storeDraft = (text: string) =>
  notebook.db.drafts.upsertDraft({
    conversationId: notebook.conversationId,
    text,
    marksJson: '[[0,2,"bold"]]',
    mode: "reply",
    targetMessageId: notebook.first,
  });

test("a stored draft comes back with its marks and link, and nothing is written", async () => {
  await storeDraft("kept ");
  const { shown, wait, writes } = await notebook.openReadyPage();
  // Well past the 350 ms debounce, so a write that merely reading the draft had set off would show
  // up below.
  await wait(1_000);
  expect(shown()).toMatchObject({
    text: "kept ",
    marks: marksOf("bold 0-2"),
    mode: "reply",
    replyToMessageId: notebook.first,
    restored: true,
    persistence: "saved",
  });
  expect(writes()).toEqual([]);
});

test("text typed before the stored draft arrives goes on after it, and is all that a send takes away", async () => {
  await storeDraft("old");
  const { session, wait } = await notebook.openPage();
  // `openPage` is used here rather than `openReadyPage`, so this text is set before the row has
  // been read and must be joined to it, not replace it.
  session.setText("new");
  await wait(350);
  expect(await notebook.storedDraft()).toMatchObject({ text: "old\nnew", mode: "reply" });

  const later = await notebook.openPage();
  later.session.setText("sent");
  await later.session.send(later.sendMessage);
  await later.wait(350);
  // Only "sent" went out. The row had not arrived when the send began, so clearing the whole draft
  // would lose words that were never sent.
  expect((await notebook.storedDraft())?.text).toBe("old\nnew");
});

// Each row gives the end of the test's name, what happens right after "more" is typed, and the
// text that must then be both shown and stored.
test.each<[string, (page: DraftPage) => unknown, string]>([
  ["stays open", () => {}, "answer\nmore"],
  ["closes at once", ({ session }) => session.exitFocus(), "answer\nmore"],
  [
    "is opened again at once",
    ({ session }) => {
      session.exitFocus();
      session.enterFocus(notebook.first);
    },
    "answer\nmore",
  ],
  ["was emptied again", ({ session }) => session.setText(""), "answer"],
  [
    "closes while they are sent",
    ({ session, sendMessage }) => {
      // Not awaited, so the focus closes while the send is still under way.
      void session.send(sendMessage);
      session.exitFocus();
    },
    "answer",
  ],
])(
  "words typed before a focus's stored draft arrives leave it whole when the focus %s",
  async (_, act, left) => {
    const { conversationId, first } = notebook;
    await notebook.db.focusDrafts.upsertFocusDraft({
      conversationId,
      originMessageId: first,
      text: "answer",
    });
    const page = await notebook.openReadyPage();
    page.session.enterFocus(first);
    page.session.setText("more");
    act(page);
    await page.wait(350);
    // Some cases have closed the focus, and the snapshot shows its text only while it is open.
    page.session.enterFocus(first);
    await page.wait();
    expect([page.shown().text, await notebook.storedFocusText(first)]).toEqual([left, left]);
  },
);

test("words typed before a focus's stored draft arrives go on after it when the page dies", async () => {
  const { conversationId, first } = notebook;
  await notebook.db.focusDrafts.upsertFocusDraft({ conversationId, originMessageId: first, text: "answer" });
  const { session, line } = await notebook.openReadyPage();
  // The stored answer can't reach this page before the next one opens, so "more" survives only
  // through the journal that the flush writes.
  line.answerDelayMs = 60_000;
  session.enterFocus(first);
  session.setText("more");
  void session.flush();
  await notebook.openReadyPage();
  expect(await notebook.storedFocusText(first)).toBe("answer\nmore");
});

test("three changes 100 ms apart give one write, 350 ms after the third", async () => {
  const { session, shown, wait, writes } = await notebook.openReadyPage();
  for (const text of ["a", "ab", "abc"]) {
    await wait(100);
    session.setText(text);
  }
  // The changes fall at 100, 200 and 300 ms, and each restarts the debounce. The write is
  // therefore due at 650 ms, and this stops at 649.
  await wait(349);
  expect([writes(), shown().persistence]).toEqual([[], "pending"]);
  await wait(1);
  expect([writes(), shown().persistence]).toEqual([["upsertDraft"], "saved"]);
  expect(notebook.records.size).toBe(0);
});

test("a link is written at once, and neither it nor white space alone is kept", async () => {
  await storeDraft("text");
  const { session, wait } = await notebook.openReadyPage();
  session.beginContinue(notebook.second);
  // No time is given, so a link that waited for the debounce would not be stored yet.
  await wait();
  expect(await notebook.storedDraft()).toMatchObject({ mode: "continue", targetMessageId: notebook.second });
  session.setText(" \n");
  await session.flush();
  expect(await notebook.storedDraft()).toBeNull();
});

test("a failing read is retried after 1, 2, 4, 8, 16, 30 and 30 seconds, and nothing is written before it", async () => {
  const { session, shown, wait, errors, line, writes } = await notebook.openReadyPage(["getDraft"]);
  for (const [attempt, seconds] of [1, 2, 4, 8, 16, 30, 30].entries()) {
    await wait(seconds * 1_000 - 1);
    // The read at opening has already failed once, so attempt 0 starts with one error and has two
    // after its second. The last attempt ends with eight.
    expect(errors).toHaveLength(attempt + 1);
    await wait(1);
    expect(errors).toHaveLength(attempt + 2);
  }
  session.setText("meanwhile");
  await session.flush();
  expect(shown()).toMatchObject({ hydration: "failed", persistence: "pending" });
  // Even an explicit flush holds back, because writing over a row that was never read could
  // destroy its text.
  expect(writes()).toEqual([]);
  line.failing.clear();
  await wait(30_000);
  expect((await notebook.storedDraft())?.text).toBe("meanwhile");
});

test("a failed write doesn't stop the others, and shows until a retry gets through", async () => {
  const { session, shown, wait, errors, line } = await notebook.openReadyPage(["upsertDraft"]);
  session.setText("a");
  session.beginEdit({ id: notebook.first, text: "first" });
  await wait();
  session.setText("first!");
  expect([shown().persistence, errors]).toEqual(["failed", ["persist"]]);
  // The draft's write failed, yet the edit session's row got through.
  expect(await notebook.db.editSessions.getEditSession(notebook.conversationId)).not.toBeNull();
  line.failing.clear();
  await wait(1_000);
  expect([shown().persistence, (await notebook.storedDraft())?.text]).toEqual(["saved", "a"]);
});

test("a change during a write is written afterwards", async () => {
  const { session, wait, line } = await notebook.openReadyPage();
  session.enterFocus(notebook.first);
  await wait();
  line.answerDelayMs = 100;
  session.setText("a");
  await wait(400);
  // The first write starts at 350 ms and is answered at 450, so this change at 400 falls inside
  // it. Its own write has time to finish by 900.
  session.setText("ab");
  await wait(500);
  expect(await notebook.storedFocusText(notebook.first)).toBe("ab");
});

test("a focus draft that can't be read isn't written over", async () => {
  const { session, shown, sendMessage, wait, writes } = await notebook.openReadyPage(["getFocusDraft"]);
  session.enterFocus(notebook.first);
  session.setText("typed");
  await wait(350);
  expect(shown()).toMatchObject({ text: "typed", focusHydration: "failed", persistence: "failed" });
  const sending = session.send(sendMessage);
  session.setText("typed next");
  session.exitFocus();
  await sending;
  await wait(350);
  expect(writes()).toEqual([]);
});

test("an edit is open again after a restart, and hands its words on when its message is gone", async () => {
  const before = await notebook.openReadyPage();
  before.session.beginEdit({ id: notebook.first, text: "first" });
  await before.wait();
  const { session, shown, wait, errors } = await notebook.openReadyPage();
  expect(shown()).toMatchObject({ mode: "edit", editingMessageId: notebook.first, text: "first" });
  // Deleted directly in the database, so the session learns of it only when it next tries to store
  // the edit.
  await notebook.db.deleteMessage({ messageId: notebook.first });
  session.setText("changed");
  await wait(350);
  expect(shown()).toMatchObject({ mode: "compose", text: "changed", persistence: "saved" });
  expect((await notebook.storedDraft())?.text).toBe("changed");
  expect(errors).toEqual([]);
});

test("only real changes call the listeners", async () => {
  const { session, shown } = await notebook.openReadyPage();
  session.setText("ab", new Set(["bold"]));
  const before = shown();
  const listener = vi.fn();
  session.subscribe(listener);
  // The text is the same, so no character is inserted that could take the italic.
  session.setText("ab", new Set(["italic"]));
  // The two touching ranges amount to the bold 0-2 that is already there.
  session.setMarks(marksOf("bold 0-1, bold 1-2"));
  session.cancelReply();
  session.cancelEdit();
  session.exitFocus();
  expect(listener).not.toHaveBeenCalled();
  expect(shown()).toBe(before);
});

test("after dispose only a flush writes", async () => {
  const { store, session, wait, writes } = await notebook.openReadyPage();
  await store.dispose();
  // Timers set after the dispose never fire, so this text stays in memory until the flush, which
  // needs no timer.
  session.setText("late");
  await wait(1_000);
  expect(writes()).toEqual([]);
  await session.flush();
  expect(writes()).toEqual(["upsertDraft"]);
});
